// Drops one burst of loot when its object dies. The code that kills the object calls it, or it reacts to being destroyed or disabled.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"

class ItemBurstConfigSO;

class DeathLootDropper final : public Component {
public:
    // Drops at most once per spawn, by default at the object's position. After an unlucky roll it can be called again.
    void DropLoot() { DropLoot(nullptr, LootPlace()); }
    void DropLoot(Vec3 position) { DropLoot(nullptr, position); }
    void DropLoot(ItemBurstConfigSO* overrideConfig) { DropLoot(overrideConfig, LootPlace()); }
    void DropLoot(ItemBurstConfigSO* overrideConfig, Vec3 position);
    void ResetDropState() { _hasDropped = false; }
    Event<> OnLootDropped;

    Ref<ItemBurstConfigSO> lootConfig;
    float countMultiplier = 1, forceMultiplier = 1;
    bool autoDropOnDestroy = false, autoDropOnDisable = false;
    Vec3 spawnOffset;
    int minScoreToDropLoot = 0;                           // there is no loot before the run has this score
    float dropChance = 1;

    void OnEnable() override { ResetDropState(); }
    void Start() override { _wasInPlay = true; }
    void OnDisable() override { if (autoDropOnDisable && _wasInPlay) DropLoot(); }
    void OnDestroy() override { if (autoDropOnDestroy) DropLoot(); }
    void Describe(Fields& f);
private:
    Vec3 LootPlace() const { return gameObject->Position() + spawnOffset; }
    bool _hasDropped = false;
    bool _wasInPlay = false;                              // false: it was only made for its pool so far
};
