// Throws a handful of pickups out of a point: the loot of an enemy, a crate or a chest. As a component it starts at its own object.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include <vector>

class ItemBurstConfigSO;
struct BurstItemEntry;

class ItemBurstSpawner final : public Component {
public:
    using Items = std::vector<Ref<GameObject>>;
    static constexpr const char* LootUpgrade = "enemy_loot";

    static Items Spawn(ItemBurstConfigSO* config, Vec3 position, float countMultiplier = 1, float forceMultiplier = 1);
    static Items Spawn(ItemBurstConfigSO* config, const std::vector<BurstItemEntry>& items, Vec3 position, float countMultiplier = 1, float forceMultiplier = 1);
    // For what the player has beaten or broken: upgrades and the run's modifiers increase the number of items.
    static Items SpawnLoot(ItemBurstConfigSO* config, Vec3 position, float countMultiplier = 1, std::string_view upgradeKey = LootUpgrade,
                           bool byRules = true, float forceMultiplier = 1);
    // These pick items by weight instead of spawning `count` of each.
    static GameObject* SpawnRandom(ItemBurstConfigSO* config, Vec3 position, float forceMultiplier = 1, int index = 0, int total = 1);
    static Items SpawnRandomMultiple(ItemBurstConfigSO* config, Vec3 position, int count, float forceMultiplier = 1);

    // ---- as a component ----
    Ref<ItemBurstConfigSO> config;
    float countMultiplier = 1, forceMultiplier = 1;
    void SpawnBurst() { SpawnBurst(nullptr, gameObject->Position()); }
    void SpawnBurst(Vec3 position) { SpawnBurst(nullptr, position); }
    void SpawnBurst(ItemBurstConfigSO* overrideConfig, Vec3 position);
    Event<> OnBurstStarted;
    Event<int> OnBurstCompleted;                          // passes the number of items
    void Describe(Fields& f);
private:
    static void Announce(const ItemBurstConfigSO& config, Vec3 position);
    static GameObject* SpawnSingleItem(const ItemBurstConfigSO& config, const BurstItemEntry& entry, Vec3 center, float forceMultiplier, int index, int total);
    static ItemBurstSpawner* StaticRunner();              // it runs the routines, as the source of a burst may be destroyed before they end
    Routine AutoMagnet(Items items, Ref<ItemBurstConfigSO> config);
    static inline Ref<ItemBurstSpawner> _staticRunner;
};
