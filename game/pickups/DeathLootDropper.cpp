#include "game/pickups/DeathLootDropper.h"
#include "engine/base/random.h"
#include "game/core/IRun.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"

void DeathLootDropper::DropLoot(ItemBurstConfigSO* overrideConfig, Vec3 position) {
    ItemBurstConfigSO* loot = overrideConfig ? overrideConfig : lootConfig.get();
    if (_hasDropped || !loot) return;
    if (dropChance < 1 && Random::Value() > dropChance) return;
    if (minScoreToDropLoot > 0 && (IRun::Current() ? IRun::Current()->Score : 0) < minScoreToDropLoot) return;
    ItemBurstSpawner::SpawnLoot(loot, position, countMultiplier, ItemBurstSpawner::LootUpgrade, false, forceMultiplier);
    _hasDropped = true;
    OnLootDropped();
}

void DeathLootDropper::Describe(Fields& f) {
    FIELDS(lootConfig, countMultiplier, forceMultiplier, autoDropOnDestroy, autoDropOnDisable, spawnOffset, minScoreToDropLoot, dropChance);
}
COMPONENT(DeathLootDropper)
