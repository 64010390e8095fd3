#include "game/pickups/ItemBurstSpawner.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/economy/UpgradeManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pickups/AutoDespawnOffscreen.h"
#include "game/pickups/BurstMotion.h"
#include "game/pickups/CollectableBase.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/profile/PlayerManager.h"

namespace {
constexpr float LootPerUpgrade = 0.1f;

int CountOf(const BurstItemEntry& e, float multiplier) {
    if (!e.prefab || e.count <= 0 || (e.onlyWithPet && PlayerManager::Instance && !PlayerManager::Instance->RunsWithPet())) return 0;
    if (e.onlyWithPet) return e.count;                    // the multiplier is for money: with more charge items a single burst would fill the pet's charge
    return std::max(0, RoundHalfEven(float(e.count) * multiplier));
}
}

ItemBurstSpawner::Items ItemBurstSpawner::Spawn(ItemBurstConfigSO* config, Vec3 position, float countMultiplier, float forceMultiplier) {
    if (!config) return {};
    return Spawn(config, config->items, position, countMultiplier, forceMultiplier);
}

ItemBurstSpawner::Items ItemBurstSpawner::Spawn(ItemBurstConfigSO* config, const std::vector<BurstItemEntry>& items, Vec3 position,
                                                float countMultiplier, float forceMultiplier) {
    Items spawned;
    if (!config || items.empty()) return spawned;
    Announce(*config, position);
    int total = 0, index = 0;
    for (auto& entry : items) total += CountOf(entry, countMultiplier);
    for (auto& entry : items)
        for (int n = CountOf(entry, countMultiplier); n > 0; n--)
            if (GameObject* item = SpawnSingleItem(*config, entry, position, forceMultiplier, index++, total)) spawned.push_back(item);
    if (config->autoMagnetEnabled && !spawned.empty() && config->autoMagnetDelay >= 0) {
        auto* runner = StaticRunner();
        runner->StartRoutine(runner->AutoMagnet(spawned, config));
    }
    return spawned;
}

ItemBurstSpawner::Items ItemBurstSpawner::SpawnLoot(ItemBurstConfigSO* config, Vec3 position, float countMultiplier, std::string_view upgradeKey,
                                                    bool byRules, float forceMultiplier) {
    if (!upgradeKey.empty()) countMultiplier *= UpgradeManager::Multiplier(upgradeKey, LootPerUpgrade);
    if (byRules) countMultiplier *= GameplayModifierManager::Multiplier(GameplayModifierType::EnemyLootMultiplier);
    return Spawn(config, position, countMultiplier, forceMultiplier);
}

GameObject* ItemBurstSpawner::SpawnRandom(ItemBurstConfigSO* config, Vec3 position, float forceMultiplier, int index, int total) {
    const BurstItemEntry* entry = config ? config->GetWeightedRandomItem() : nullptr;
    return entry ? SpawnSingleItem(*config, *entry, position, forceMultiplier, index, total) : nullptr;
}

ItemBurstSpawner::Items ItemBurstSpawner::SpawnRandomMultiple(ItemBurstConfigSO* config, Vec3 position, int count, float forceMultiplier) {
    Items spawned;
    if (!config || config->items.empty()) return spawned;
    Announce(*config, position);
    for (int i = 0; i < count; i++)
        if (GameObject* item = SpawnRandom(config, position, forceMultiplier, i, count)) spawned.push_back(item);
    return spawned;
}

void ItemBurstSpawner::SpawnBurst(ItemBurstConfigSO* overrideConfig, Vec3 position) {
    ItemBurstConfigSO* burst = overrideConfig ? overrideConfig : config.get();
    if (!burst) return;
    const int count = int(Spawn(burst, position, countMultiplier, forceMultiplier).size());
    OnBurstStarted();
    OnBurstCompleted(count);
}

void ItemBurstSpawner::Announce(const ItemBurstConfigSO& config, Vec3 position) {
    PlaySfx(config.burstSound.get());
    PlayEffect(config.burstVfxPrefab.get(), position, config.vfxDuration);
}

GameObject* ItemBurstSpawner::SpawnSingleItem(const ItemBurstConfigSO& config, const BurstItemEntry& entry, Vec3 center, float forceMultiplier, int index, int total) {
    Vec2 around = Random::InsideUnitCircle() * config.spawnRadius;
    GameObject* item = SpawnPooled(entry.prefab.get(), center + Vec3{around.x, config.spawnYOffset + around.y * 0.5f});
    if (!item) return nullptr;
    if (config.destroyOffscreen) AutoDespawnOffscreen::WatchThrown(*item, config.offscreenPadding);
    else if (auto earlier = item->GetComponent<AutoDespawnOffscreen>()) earlier->SetEnabled(false);   // from its last burst
    Vec2 velocity = config.GetBurstVelocity(index, total) * forceMultiplier;
    float spin = Random::Range(config.torqueMin, config.torqueMax);
    if (auto pickup = item->GetComponent<CollectableBase>()) pickup->InitBurst(velocity, spin);
    else item->GetOrAddComponent<BurstMotion>()->Init(velocity, spin);
    return item;
}

Routine ItemBurstSpawner::AutoMagnet(Items items, Ref<ItemBurstConfigSO> config) {
    if (config->autoMagnetDelay > 0) co_await Seconds(config->autoMagnetDelay);
    double next = Time::time;                             // several may be due in one long frame
    for (auto& item : items) {
        auto* run = IRun::Current();
        IPlayerController* player = run ? run->GetPlayer() : nullptr;
        if (!player) co_return;
        // What was collected meanwhile waits in its pool, or already lies on the road again.
        if (auto pulled = item ? item->GetComponent<CollectableBase>() : nullptr; pulled && pulled->IsInBurstMotion())
            pulled->StartMagnet(player->SceneTransform(), config->autoMagnetForce);
        next += std::max(0.f, config->autoMagnetInterval);
        if (next > Time::time) co_await Seconds(float(next - Time::time));
    }
}

ItemBurstSpawner* ItemBurstSpawner::StaticRunner() {
    if (!_staticRunner) {
        auto* runner = new GameObject("[ItemBurstSpawner]");
        runner->surviveSceneLoads = true;
        _staticRunner = runner->AddComponent<ItemBurstSpawner>();
    }
    return _staticRunner.get();
}
void ItemBurstSpawner::Describe(Fields& f) { FIELDS(config, countMultiplier, forceMultiplier); }
COMPONENT(ItemBurstSpawner)
