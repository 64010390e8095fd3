/*
 * Hands out and takes back objects through the pool service if there is one, and falls back on
 * plain creation and destruction if not. The delayed despawn goes through a helper component,
 * which waits in Update and then takes the same path as an immediate one.
 */
#include "game/core/PoolExtensions.h"
#include "engine/base/time.h"
#include "game/core/PoolManager.h"
#include "game/core/ServiceLocator.h"

IPoolService* GetPoolService() {
    // A registered service wins over the PoolManager instance.
    IPoolService* service = ServiceLocator::Get<IPoolService>();
    return service ? service : PoolManager::Instance.get();
}

GameObject* SpawnPooled(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent) {
    if (auto* pools = GetPoolService()) return pools->Get(prefab, position, rotation, parent);
    return prefab ? Instantiate(prefab, position, rotation, parent) : nullptr;
}
GameObject* SpawnPooled(const Template* prefab, Vec3 position, GameObject* parent) { return SpawnPooled(prefab, position, Quat(), parent); }
GameObject* SpawnPooled(const Template* prefab, GameObject* parent) { return SpawnPooled(prefab, Vec3(), Quat(), parent); }

bool ReturnPooled(const Template* prefab, GameObject* instance) {
    auto* pools = GetPoolService();
    // A prefab given by the caller is used as it is; the pool is asked only when there is none.
    if (pools && !prefab) prefab = pools->GetPrefab(instance);
    if (!pools || !prefab) return false;
    pools->Return(prefab, instance);
    return true;
}

void DespawnPooled(GameObject* instance) { if (!ReturnPooled(nullptr, instance)) Destroy(instance); }

void DespawnPooled(GameObject* instance, float delay) {
    if (delay <= 0) return DespawnPooled(instance);
    if (instance) instance->GetOrAddComponent<DespawnHelper>()->DespawnAfter(delay);
}

void DespawnHelper::DespawnAfter(float delay) {
    // Another call replaces the time: a delay of 2 at time 10 gives 12, and a delay of 5 at time
    // 11 then moves it to 16.
    _despawnTime = Time::time + delay;
    SetEnabled(true);
}

void DespawnHelper::Update() {
    if (_despawnTime <= 0 || Time::time < _despawnTime) return;
    _despawnTime = -1;
    SetEnabled(false);
    DespawnPooled(gameObject);
}

COMPONENT(DespawnHelper)
