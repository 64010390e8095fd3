// What a burst of loot holds, and how it flies apart.
#pragma once
#include "engine/scene/assets.h"

class SoundEventSO;

struct BurstItemEntry {
    Ref<Template> prefab;                                 // the template of the pickup
    int count = 5;                                        // the number before the multiplier
    bool onlyWithPet = false;                             // left out for a player without one
    float weight = 1;                                     // the weight in random picks
    std::string upgradeKey;                               // an upgrade whose levels add to the weight
    float weightPerUpgradeLevel = 0.5f;
    void Describe(Fields& f);
};

// Degrees count from the right: 90 is up.
ENUM(BurstDirection, Omnidirectional, Forward, Backward, Upward, Cone)

class ItemBurstConfigSO : public Asset {
public:
    std::vector<BurstItemEntry> items;

    float spawnRadius = 0.5f;                             // the area is half as high as it is wide
    float spawnYOffset = 0.5f;

    BurstDirection direction = BurstDirection::Omnidirectional;
    float baseAngle = 0;                                  // the middle of a Cone
    float angleSpread = 180;                              // to either side
    float directionalBias = 0.7f;                         // narrows Forward, Backward and Upward by this share
    float upwardBias = 0.5f;                              // 0 to 1: how far a downward direction is turned up
    float burstForce = 5;                                 // world units per second
    float forceRandomMin = 0.7f, forceRandomMax = 1.3f;
    float torqueMin = -180, torqueMax = 180;              // degrees per second

    bool destroyOffscreen = true;
    float offscreenPadding = 0.5f;

    Ref<SoundEventSO> burstSound;
    Ref<Template> burstVfxPrefab;
    float vfxDuration = 1;                                // seconds; 0: it stays

    bool autoMagnetEnabled = true;                        // the player pulls them in after a while
    float autoMagnetDelay = 0.8f;                         // seconds; negative: never
    float autoMagnetForce = 15;                           // world units per second
    float autoMagnetInterval = 0;                         // seconds from one item to the next

    static float GetEffectiveWeight(const BurstItemEntry& entry);
    const BurstItemEntry* GetWeightedRandomItem() const;  // nullptr when there is none
    Vec2 GetBurstDirection(int index, int totalCount) const;
    Vec2 GetBurstVelocity(int index, int totalCount) const;
    void Describe(Fields& f);
};
