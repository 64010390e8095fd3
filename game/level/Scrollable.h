// Places an object at its first x minus the scrolled distance, so that it moves with the world or slower than it.
#pragma once
#include "engine/scene/object.h"
#include <unordered_map>

class Body;

class Scrollable : public Component {
public:
    float parallaxMultiplier = 1;                         // 1 moves with the world, 0 stays put
    bool updateInFixed = false;                           // in every physics step instead of every frame
    bool useBatchUpdate = false;                          // the ScrollableManager places it together with all others
    bool smoothInterpolation = false;                     // eases towards its place

    void SetInitialX(float newInitialX);                  // `newInitialX` is where the object stands at distance 0
    float InitialX() const { return _initialX; }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void FixedUpdate() override;
    void Describe(Fields& f);

private:
    float TargetX() const;
    float _initialX = 0, _easedX = 0;
    Vec3 _place;                                          // its y and z stay while it scrolls
    bool _registeredWithManager = false;
    Ref<Body> _body;
};

// Places all scrollables that ask for it in one pass at the end of the frame.
class ScrollableManager : public Component {
public:
    static inline Ref<ScrollableManager> Instance;

    void Register(GameObject* object, float initialX, float parallaxMultiplier);
    void Unregister(GameObject* object);
    void UpdateInitialX(GameObject* object, float newInitialX);
    void Clear();
    int Count() const { return int(_scrollables.size()); }

    void Awake() override;
    void LateUpdate() override;

private:
    struct ScrollableData { Ref<GameObject> object; float initialX, parallaxMultiplier; };
    void RemoveAt(size_t index);                          // the last entry takes the place of the removed one
    std::vector<ScrollableData> _scrollables;
    std::unordered_map<uint64_t, size_t> _indexOf;        // the keys are ids of objects
};
