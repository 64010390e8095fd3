// What a treasure chest looks like, how it opens, and what is in it.
#pragma once
#include "game/economy/GrantedReward.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"

class CurrencyTypeSO;
class ExploitSO;

struct CurrencyReward {
    Ref<CurrencyTypeSO> currency;
    int minAmount = 1, maxAmount = 1;
    int RollAmount() const;                               // a random amount in the range, both ends included. Without a range, it is at least 1
    void Describe(Fields& f);
};

struct ExploitDropEntry {
    Ref<ExploitSO> exploit;
    float weight = 1;
    void Describe(Fields& f);
};

class ChestRaritySO final : public Asset, public IRewardSource {
public:
    std::string localizationKey, spineSkinName;

    // ---- what is in it: pickups that the player collects, each worth its currency's amount ----
    std::vector<CurrencyReward> rewards;
    Ref<ItemBurstConfigSO> rewardBurstConfig;
    float burstVisualRatio = 0.1f;                        // pickups for each unit of a reward
    int burstMinVisualCount = 3, burstMaxVisualCount = 30;
    float exploitChance = 0;                              // 0 to 1: a card comes as well
    std::vector<ExploitDropEntry> exploitDropTable;

    // ---- how it opens: lengths in world units, times in seconds ----
    Ref<Template> openVfxPrefab, glowVfxPrefab;
    Ref<SoundEventSO> openSound, rewardSound;
    float anticipationShakeIntensity = 0.06f, anticipationShakeDuration = 0.4f;
    float openBounceHeight = 0.3f, openBounceDuration = 0.35f;

    std::vector<GrantedReward> EnumerateRewards(int baseValue) const override;   // lists the largest possible amount of each reward
    std::vector<BurstItemEntry> BuildBurstItems() const;
    ItemBurstSpawner::Items SpawnRewardBurst(Vec3 position, const std::vector<BurstItemEntry>& items) const;
    void Describe(Fields& f);
};

struct ChestRewardRoller {
    static ExploitSO* Roll(const ChestRaritySO* rarity);  // returns nullptr if there is no card
    static ExploitSO* RollExploitFromTable(const std::vector<ExploitDropEntry>& table);
};
