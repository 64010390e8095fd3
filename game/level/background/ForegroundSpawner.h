// Lets props pass between the player and the camera, at random distances.
#pragma once
#include "engine/draw/renderer.h"

class Template;

class ForegroundSpawner final : public Component {
public:
    std::vector<Ref<Template>> prefabs;
    float minInterval = 40, maxInterval = 80;             // scrolled distance between two props
    float spawnY = 0, randomYRange = 0;                   // the height above this object
    float spawnZ = -1;
    float despawnBehindCamera = 10;                       // how far behind the view's left edge a prop is removed
    float belowRoad = 0;                                  // on the screen, props stay this far below the road; 0: no limit
    SortingLayer sortingLayerName = "Foreground";
    int sortingOrder = 0;

    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f);
private:
    void Spawn(float distance);
    void CleanUp();
    float ViewEdge(float viewportX) const;                // the edge at the props' depth
    struct Prop {
        Ref<GameObject> object;
        float highest = Infinity;                         // the prop's top may not be above that. It never rises again, which would be seen
    };
    float _nextSpawnDistance = 0;
    std::vector<Prop> _active;
};
