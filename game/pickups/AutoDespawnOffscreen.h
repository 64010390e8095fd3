// Returns its object to the pool once it has been on the screen and has left it.
#pragma once
#include "engine/scene/assets.h"

class Camera;

class AutoDespawnOffscreen : public Component {
public:
    static void WatchThrown(GameObject& item, float padding);   // for what a burst throws: it may leave the view on the left and on the right
    void SetPoolPrefab(const Template* prefab) { _poolPrefab = prefab; }

    float padding = 1;                                    // world units beyond the edge
    float delay = 0.25f;                                  // seconds off the screen
    float minAliveTime = 2;
    bool onlyWhenLeftOfCamera = true;                     // false: leaving the view on any side counts
    bool alsoCheckRightOfCamera = false;
    float rightPadding = 20;                              // larger, as the moving road brings back what was thrown ahead

    void OnEnable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    bool IsOffscreen(const Camera& camera) const;
    Bounds WorldBounds() const;
    void Despawn();

    float _timer = 0, _aliveTime = 0;
    bool _hasBeenOnScreen = false;
    Ref<const Template> _poolPrefab;
};
