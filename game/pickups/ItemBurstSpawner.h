// Throws a handful of pickups out of a point: the loot of an enemy or a crate.
#pragma once
#include "engine/scene/object.h"
#include <vector>

class ItemBurstConfigSO;
struct BurstItemEntry;

class ItemBurstSpawner : public Component {
public:
    static std::vector<Ref<GameObject>> Spawn(ItemBurstConfigSO* config, Vec3 position, float countMultiplier = 1, float forceMultiplier = 1);
    static std::vector<Ref<GameObject>> Spawn(ItemBurstConfigSO* config, const std::vector<BurstItemEntry>& items, Vec3 position,
                                              float countMultiplier = 1, float forceMultiplier = 1);
private:
    static GameObject* SpawnSingleItem(const ItemBurstConfigSO& config, const BurstItemEntry& entry, Vec3 center, float forceMultiplier, int index, int total);
    static ItemBurstSpawner* StaticRunner();              // outlives whoever caused the burst
    Routine AutoMagnet(std::vector<Ref<GameObject>> items, float delay, float force);
    static inline Ref<ItemBurstSpawner> _staticRunner;
};
