#include "game/pickups/ItemBurstSpawner.h"
#include "engine/base/random.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/pickups/AutoDespawnOffscreen.h"
#include "game/pickups/BurstMotion.h"
#include "game/pickups/CollectableBase.h"
#include "game/pickups/ItemBurstConfigSO.h"

namespace {
constexpr float OffscreenDelay = 0.1f, OffscreenRightPadding = 15;

int CountOf(const BurstItemEntry& e, float multiplier) { return e.prefab && e.count > 0 ? std::max(0, RoundHalfEven(float(e.count) * multiplier)) : 0; }
}

std::vector<Ref<GameObject>> ItemBurstSpawner::Spawn(ItemBurstConfigSO* config, Vec3 position, float countMultiplier, float forceMultiplier) {
    if (!config) return {};
    return Spawn(config, config->items, position, countMultiplier, forceMultiplier);
}

std::vector<Ref<GameObject>> ItemBurstSpawner::Spawn(ItemBurstConfigSO* config, const std::vector<BurstItemEntry>& items, Vec3 position,
                                                     float countMultiplier, float forceMultiplier) {
    std::vector<Ref<GameObject>> spawned;
    if (!config || items.empty()) return spawned;
    PlaySfx(config->burstSound.get());
    if (config->burstVfxPrefab) {
        GameObject* effect = Instantiate(config->burstVfxPrefab.get(), position);
        if (config->vfxDuration > 0) Destroy(effect, config->vfxDuration);
    }
    int total = 0, index = 0;
    for (auto& entry : items) total += CountOf(entry, countMultiplier);
    for (auto& entry : items)
        for (int n = CountOf(entry, countMultiplier); n > 0; n--)
            if (GameObject* item = SpawnSingleItem(*config, entry, position, forceMultiplier, index++, total)) spawned.push_back(item);
    if (config->autoMagnetEnabled && !spawned.empty() && config->autoMagnetDelay >= 0) {
        auto* runner = StaticRunner();
        runner->StartRoutine(runner->AutoMagnet(spawned, config->autoMagnetDelay, config->autoMagnetForce));
    }
    return spawned;
}

GameObject* ItemBurstSpawner::SpawnSingleItem(const ItemBurstConfigSO& config, const BurstItemEntry& entry, Vec3 center, float forceMultiplier, int index, int total) {
    Vec2 around = Random::InsideUnitCircle() * config.spawnRadius;
    GameObject* item = SpawnPooled(entry.prefab.get(), center + Vec3{around.x, config.spawnYOffset + around.y * 0.5f});
    if (!item) return nullptr;
    if (config.destroyOffscreen) {
        auto* despawner = item->GetOrAddComponent<AutoDespawnOffscreen>();
        despawner->delay = OffscreenDelay;
        despawner->onlyWhenLeftOfCamera = despawner->alsoCheckRightOfCamera = true;
        despawner->padding = config.offscreenPadding;
        despawner->rightPadding = OffscreenRightPadding;
    }
    Vec2 velocity = config.GetBurstVelocity(index, total) * forceMultiplier;
    float spin = Random::Range(config.torqueMin, config.torqueMax);
    if (auto pickup = item->GetComponent<CollectableBase>()) pickup->InitBurst(velocity, spin);
    else item->GetOrAddComponent<BurstMotion>()->Init(velocity, spin);
    return item;
}

Routine ItemBurstSpawner::AutoMagnet(std::vector<Ref<GameObject>> items, float delay, float force) {
    if (delay > 0) co_await Seconds(delay);
    auto* run = IRun::Current();
    IPlayerController* player = run ? run->GetPlayer() : nullptr;
    if (!player) co_return;
    for (auto& item : items)
        if (auto pulled = item ? item->GetComponent<IMagnetizable>() : nullptr) pulled->StartMagnet(player->SceneTransform(), force);
}

ItemBurstSpawner* ItemBurstSpawner::StaticRunner() {
    if (!_staticRunner) {
        auto* runner = new GameObject("[ItemBurstSpawner]");
        runner->surviveSceneLoads = true;
        _staticRunner = runner->AddComponent<ItemBurstSpawner>();
    }
    return _staticRunner.get();
}
COMPONENT(ItemBurstSpawner)
