#include "game/pickups/ItemBurstConfigSO.h"
#include "engine/base/random.h"
#include "game/core/SoundEventSO.h"
#include "game/economy/UpgradeManager.h"
#include "game/pickups/PickWeighted.h"

constexpr static float OmnidirectionalJitter = 15;        // degrees

float ItemBurstConfigSO::GetEffectiveWeight(const BurstItemEntry& entry) {
    const int level = entry.upgradeKey.empty() ? 0 : UpgradeManager::Level(entry.upgradeKey);
    return std::max(0.f, entry.weight + entry.weightPerUpgradeLevel * float(std::max(0, level)));
}

const BurstItemEntry* ItemBurstConfigSO::GetWeightedRandomItem() const {
    return PickWeighted(items, [](auto& entry) { return entry.prefab ? GetEffectiveWeight(entry) : 0.f; });
}

Vec2 ItemBurstConfigSO::GetBurstDirection(int index, int totalCount) const {
    float spread = Random::Range(-angleSpread, angleSpread), narrow = spread * (1 - directionalBias), angle = 0;
    switch (direction) {
        case BurstDirection::Forward: angle = narrow; break;
        case BurstDirection::Backward: angle = narrow + 180; break;
        case BurstDirection::Upward: angle = narrow + 90; break;
        case BurstDirection::Cone: angle = baseAngle + spread; break;
        case BurstDirection::Omnidirectional:
            if (totalCount > 1) angle = 360.f / float(totalCount) * float(index) + Random::Range(-OmnidirectionalJitter, OmnidirectionalJitter);
            else angle = Random::Range(0.f, 360.f);
            break;
    }
    Vec2 way = DirectionAt(angle);
    if (upwardBias <= 0) return way;
    way.y += (std::abs(way.y) - way.y) * Clamp01(upwardBias);
    return Normalized(way);
}

Vec2 ItemBurstConfigSO::GetBurstVelocity(int index, int totalCount) const {
    const float force = burstForce * Random::Range(forceRandomMin, forceRandomMax);   // drawn first with every compiler
    return GetBurstDirection(index, totalCount) * force;
}

void BurstItemEntry::Describe(Fields& f) { FIELDS(prefab, count, onlyWithPet, weight, upgradeKey, weightPerUpgradeLevel); }
void ItemBurstConfigSO::Describe(Fields& f) {
    FIELDS(items, spawnRadius, spawnYOffset, direction, baseAngle, angleSpread, directionalBias, upwardBias, burstForce, forceRandomMin, forceRandomMax,
           torqueMin, torqueMax, destroyOffscreen, offscreenPadding, burstSound, burstVfxPrefab, vfxDuration, autoMagnetEnabled, autoMagnetDelay, autoMagnetForce, autoMagnetInterval);
}
ASSET(ItemBurstConfigSO)
