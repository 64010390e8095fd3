// Taking and giving back objects where a pool may or may not exist.
#pragma once
#include "engine/scene/object.h"
#include "game/core/IPoolable.h"

class IPoolService;

IPoolService* GetPoolService();                           // may be nullptr

// Takes an object from the pool. Without a pool, makes a plain new one.
GameObject* SpawnPooled(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent = nullptr);
GameObject* SpawnPooled(const Template* prefab, Vec3 position, GameObject* parent = nullptr);
GameObject* SpawnPooled(const Template* prefab, GameObject* parent = nullptr);

// Returns an object to its pool. One that no pool knows is destroyed. `delay` counts game time.
void DespawnPooled(GameObject* instance);
void DespawnPooled(GameObject* instance, float delay);

// Returns an object to the pool of `prefab`, or to its own pool if that is null. Without a pool, returns false and does nothing.
bool ReturnPooled(const Template* prefab, GameObject* instance);

// Despawns its object after a delay. Disabling the helper or its object cancels that, and so does an earlier despawn. Disabling a
// parent doesn't: an effect that is attached to a pooled object would otherwise never return to its own pool.
class DespawnHelper : public Component, public IPoolable {
public:
    void DespawnAfter(float delay);
    void Update() override;
    void OnDisable() override { if (!Enabled() || !gameObject->ActiveSelf()) _despawnTime = -1; }
    void OnDespawn() override { _despawnTime = -1; }
private:
    double _despawnTime = -1;                             // a time of the game's clock; -1 if nothing is planned
};
