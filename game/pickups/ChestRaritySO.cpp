#include "game/pickups/ChestRaritySO.h"
#include "game/core/SoundEventSO.h"
#include "game/economy/BaseRewardConfigSO.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/exploits/ExploitSO.h"
#include "game/pickups/PickWeighted.h"

int CurrencyReward::RollAmount() const { return minAmount < maxAmount ? Random::Range(minAmount, maxAmount + 1) : std::max(minAmount, 1); }

std::vector<BurstItemEntry> ChestRaritySO::BuildBurstItems() const {
    std::vector<BurstItemEntry> items;
    for (const CurrencyReward& reward : rewards) {
        if (!reward.currency || !reward.currency->worldPrefab) continue;
        const int shown = RoundHalfEven(burstVisualRatio * float(reward.RollAmount()));
        items.push_back({.prefab = reward.currency->worldPrefab, .count = std::max(burstMinVisualCount, std::min(shown, burstMaxVisualCount))});
    }
    return items;
}

ItemBurstSpawner::Items ChestRaritySO::SpawnRewardBurst(Vec3 position, const std::vector<BurstItemEntry>& items) const {
    return ItemBurstSpawner::Spawn(rewardBurstConfig.get(), items, position);
}

std::vector<GrantedReward> ChestRaritySO::EnumerateRewards(int) const {
    std::vector<GrantedReward> all;
    for (const CurrencyReward& reward : rewards) {
        const RewardKind kind = RewardKindOf(reward.currency.get());
        if (kind == RewardKind::None || reward.maxAmount <= 0) continue;
        all.push_back({.kind = kind, .amount = reward.maxAmount, .SourceId = name, .ItemId = kind == RewardKind::Fragment ? reward.currency->id : ""});
    }
    return all;
}

ExploitSO* ChestRewardRoller::Roll(const ChestRaritySO* rarity) {
    if (!rarity || rarity->exploitDropTable.empty() || rarity->exploitChance <= 0 || Random::Value() > rarity->exploitChance) return nullptr;
    return RollExploitFromTable(rarity->exploitDropTable);
}

ExploitSO* ChestRewardRoller::RollExploitFromTable(const std::vector<ExploitDropEntry>& table) {
    auto* entry = PickWeighted(table, [](auto& e) { return e.exploit ? e.weight : 0.f; });
    return entry ? entry->exploit.get() : nullptr;
}

void CurrencyReward::Describe(Fields& f) { FIELDS(currency, minAmount, maxAmount); }
void ExploitDropEntry::Describe(Fields& f) { FIELDS(exploit, weight); }
void ChestRaritySO::Describe(Fields& f) {
    FIELDS(localizationKey, spineSkinName, rewards, rewardBurstConfig, burstVisualRatio, burstMinVisualCount, burstMaxVisualCount, exploitChance, exploitDropTable,
           openVfxPrefab, glowVfxPrefab, openSound, rewardSound, anticipationShakeIntensity, anticipationShakeDuration, openBounceHeight, openBounceDuration);
}
ASSET(ChestRaritySO)
