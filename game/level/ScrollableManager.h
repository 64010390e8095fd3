// Places all scrollables that ask for it in one pass at the end of the frame.
#pragma once
#include "engine/scene/object.h"
#include <unordered_map>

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
    void RemoveAt(size_t index);                          // the last one takes its place
    std::vector<ScrollableData> _scrollables;
    std::unordered_map<uint64_t, size_t> _indexOf;        // by the object's id
};
