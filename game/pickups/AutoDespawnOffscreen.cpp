#include "game/pickups/AutoDespawnOffscreen.h"
#include "engine/base/time.h"
#include "engine/draw/renderer.h"
#include "engine/physics/collider.h"
#include "game/core/PoolExtensions.h"
#include "game/core/ViewEdges.h"
#include "game/pickups/CollectableBase.h"

static constexpr float ThrownDelay = 0.1f, ThrownRightPadding = 15;

void AutoDespawnOffscreen::WatchThrown(GameObject& item, float padding) {
    auto* despawner = item.GetOrAddComponent<AutoDespawnOffscreen>();
    despawner->SetEnabled(true);                          // an earlier burst may have switched it off
    despawner->delay = ThrownDelay;
    despawner->onlyWhenLeftOfCamera = despawner->alsoCheckRightOfCamera = true;
    despawner->padding = padding;
    despawner->rightPadding = ThrownRightPadding;
}

void AutoDespawnOffscreen::OnEnable() {
    _timer = _aliveTime = 0;
    _hasBeenOnScreen = false;
}

void AutoDespawnOffscreen::Update() {
    _aliveTime += Time::deltaTime;
    Camera* camera = Camera::Main();
    if (!camera) return;
    if (!IsOffscreen(*camera)) {
        _timer = 0;
        _hasBeenOnScreen = true;
    } else if (_hasBeenOnScreen && _aliveTime >= minAliveTime) {
        _timer += Time::deltaTime;
        if (_timer >= delay) Despawn();
    }
}

bool AutoDespawnOffscreen::IsOffscreen(const Camera& camera) const {
    Bounds bounds = WorldBounds();
    if (onlyWhenLeftOfCamera) {
        if (bounds.max.x < ViewLeftEdge(camera) - padding) return true;
        return alsoCheckRightOfCamera && bounds.min.x > ViewEdgeX(camera, 1) + rightPadding;
    }
    Vec3 grown{padding, padding, padding};
    return !camera.Sees({bounds.min - grown, bounds.max + grown});
}

// Of its renderers; without any, of its colliders; else only its position.
Bounds AutoDespawnOffscreen::WorldBounds() const {
    Bounds all;
    auto add = [&](auto& part) { all.Add(part.WorldBounds()); };
    ForEachInChildren<Renderer>(*gameObject, add, true);
    if (!all.Empty()) return all;
    ForEachInChildren<Collider>(*gameObject, add, true);
    if (all.Empty()) all.Add(gameObject->Position());
    return all;
}

void AutoDespawnOffscreen::Despawn() {
    if (auto pickup = GetComponent<CollectableBase>()) pickup->ReturnToPool();
    else if (!ReturnPooled(_poolPrefab.get(), gameObject)) Destroy(gameObject);
}

void AutoDespawnOffscreen::Describe(Fields& f) {
    FIELDS(padding, delay, minAliveTime, onlyWhenLeftOfCamera, alsoCheckRightOfCamera, rightPadding);
    SHOW(_hasBeenOnScreen);
}
COMPONENT(AutoDespawnOffscreen)
