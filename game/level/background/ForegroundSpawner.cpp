#include "game/level/background/ForegroundSpawner.h"
#include "engine/base/random.h"
#include "engine/draw/sprite.h"
#include "game/core/PoolExtensions.h"
#include "game/core/ViewEdges.h"
#include "game/level/LevelGenerator.h"
#include "game/level/ScrollService.h"
#include "game/level/Scrollable.h"

namespace {
constexpr float AheadOfView = 2;
constexpr float EdgeWithoutCamera = 20;
}

void ForegroundSpawner::Start() { _nextSpawnDistance = Random::Range(minInterval / 2, minInterval); }

void ForegroundSpawner::Update() {
    auto* scroll = ScrollService::Instance.get();
    if (!scroll || scroll->IsPaused()) return;
    if (float distance = scroll->Distance(); distance >= _nextSpawnDistance) {
        Spawn(distance);
        _nextSpawnDistance = distance + Random::Range(minInterval, maxInterval);
    }
    CleanUp();
}

void ForegroundSpawner::Spawn(float distance) {
    Template* prefab = prefabs.empty() ? nullptr : prefabs[size_t(Random::Range(0, int(prefabs.size())))].get();
    if (!prefab) return;
    float height = gameObject->Position().y + spawnY + Random::Range(-randomYRange, randomYRange);
    GameObject* prop = SpawnPooled(prefab, Vec3{ViewEdge(1) + AheadOfView, height, spawnZ}, gameObject);
    if (!prop) return;
    auto* way = prop->GetOrAddComponent<Scrollable>();
    way->SetInitialX(prop->Position().x + distance * way->parallaxMultiplier);
    if (auto picture = prop->GetComponent<SpriteRenderer>()) {
        picture->sortingLayer = sortingLayerName;
        picture->order = sortingOrder;
    }
    _active.push_back({prop});
}

void ForegroundSpawner::CleanUp() {
    if (_active.empty()) return;
    float line = ViewEdge(0) - despawnBehindCamera;
    std::erase_if(_active, [line](auto& prop) {
        if (!prop.object) return true;
        if (prop.object->Position().x >= line) return false;
        DespawnPooled(prop.object.get());
        return true;
    });
}

// A prop stays below the road until it has passed. It is also lowered where its lower end would be seen, as on tall screens. Both
// depend on the height of the camera, which changes meanwhile.
void ForegroundSpawner::LateUpdate() {
    const Camera* camera = RunCamera();
    auto* level = LevelGenerator::Instance.get();
    if (belowRoad <= 0 || !camera || !level) return;
    Vec3 eye = camera->gameObject->Position();
    float larger = eye.z / (eye.z - spawnZ);              // scale compared with the same object on the road
    float left = ViewEdge(0), edge = ViewEdgeY(*camera, 0, spawnZ);
    for (auto& [prop, highest] : _active) {
        SpriteRenderer* picture = prop ? prop->GetComponent<SpriteRenderer>() : nullptr;
        if (!picture) continue;
        Bounds seen = picture->WorldBounds();
        // The lowest road that it will cover, so that it needn't drop later. It passes faster than the road, and overtakes a part of it.
        const float from = std::max(seen.min.x, left) + (left - eye.x) * (larger - 1);
        float road = level->LowestGround(from, eye.x + (seen.max.x - eye.x) * larger);
        highest = std::min({highest, eye.y + (road - belowRoad - eye.y) / larger, edge + seen.max.y - seen.min.y});
        if (seen.max.y > highest) prop->Move(0, highest - seen.max.y);
    }
}

float ForegroundSpawner::ViewEdge(float viewportX) const {
    const Camera* camera = RunCamera();
    return camera ? ViewEdgeX(*camera, viewportX, spawnZ) : Lerp(-EdgeWithoutCamera, EdgeWithoutCamera, viewportX);
}

void ForegroundSpawner::OnDestroy() {
    for (auto& prop : _active) if (prop.object) DespawnPooled(prop.object.get());
    _active.clear();
}

void ForegroundSpawner::Describe(Fields& f) {
    FIELDS(prefabs, minInterval, maxInterval, spawnY, spawnZ, randomYRange, despawnBehindCamera, belowRoad, sortingLayerName, sortingOrder);
}
COMPONENT(ForegroundSpawner)
