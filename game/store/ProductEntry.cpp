/*
 * Answers questions about one product without changing it: its rewards, its cost, the upgrade it
 * raises, its texts. Most answers are put together from the reward, pricing and upgrade assets it
 * refers to, and a missing asset gives an empty or zero answer. Costs run through GetCost, on
 * which the discount, both price texts and the price of the next level are built. The upgrade
 * methods take the current level from the caller; only GetUpgradeLevel looks it up.
 */
#include "game/store/ProductEntry.h"
#include "engine/base/format.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/IconTags.h"
#include "game/core/LocalizationManager.h"
#include "game/core/Logger.h"
#include "game/core/Saturate.h"
#include "game/core/calls.h"
#include "game/economy/PriceFormatter.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/economy/UpgradeManager.h"
#include "game/store/BasePricingSO.h"
#include "game/store/CostStrategy.h"
#include "game/store/ProductCatalogSO.h"

// 719,162 days lie between the start of the year 1 and 1970; times 86,400 seconds and 10,000,000
// ticks, that is the second number.
static constexpr int64_t TicksPerSecond = 10'000'000, TicksUntil1970 = 621'355'968'000'000'000;

// Empty when there is none.
static std::string TextOf(const std::string& key, const char* what, const std::string& id, bool strict) {
    // A blank key or a missing manager returns before the warning below, so even a strict call
    // logs nothing then.
    if (Trim(key).empty() || !LocalizationManager::Instance) return "";
    std::string text = Localize(key);
    if (!Trim(text).empty()) return text;
    if (strict) Logger::LogWarning(Format("[ProductEntry] Missing localized {0} for key '{1}' (id={2})", what, key, id));
    return "";
}

bool SaleWindow::IsActive(double utc) const {
    // `utc` counts seconds since 1970. It is scaled as a double, so the last few ticks can be
    // rounded.
    int64_t ticks = TicksUntil1970 + int64_t(utc * double(TicksPerSecond));
    return saleSoftPrice > 0 && (startTicks <= 0 || ticks >= startTicks) && (endTicks <= 0 || ticks <= endTicks);
}

int SaleWindow::GetSalePrice(int basePrice, double utc) const {
    if (!IsActive(utc)) return -1;
    // A sale price of 80 gives 80 for a base of 100, but 60 for a base of 60. A base of 0 sets no
    // limit and gives 80.
    return basePrice <= 0 ? saleSoftPrice : std::min(saleSoftPrice, basePrice);
}

bool PurchaseConditions::Check(int playerLevel, bool hasNoAds, const Owns& ownsProduct, const ProductEntry* entry, int currentUpgradeLevel) const {
    if (playerLevel < minPlayerLevel || (requiresNoAds && !hasNoAds)) return false;
    // An empty `ownsProduct` counts as not owning the product, so the purchase is refused.
    if (!Trim(requiresProductId).empty() && !(ownsProduct && ownsProduct(requiresProductId))) return false;
    // The cap only concerns upgrades. With a cap of 5, level 4 may still buy and level 5 may not;
    // a null entry skips this test.
    return !entry || !entry->IsUpgrade() || entry->GetUpgradeCap() == 0 || currentUpgradeLevel < entry->GetUpgradeCap();
}

// ---- what it gives ----

int ProductEntry::RewardAmount() const {
    int sum = 0;
    for (auto& reward : EnumerateRewards())
        if (reward.kind == RewardKind::Coins || reward.kind == RewardKind::Gems) sum = SaturatingAdd(sum, reward.amount);
    return sum;
}

std::vector<GrantedReward> ProductEntry::ExtraRewards() const {
    auto rewards = EnumerateRewards();
    // A single reward is the main one whatever its kind, so nothing is extra.
    if (rewards.size() < 2) return {};
    auto main = std::ranges::find_if(rewards, [](auto& r) { return r.kind == RewardKind::Coins || r.kind == RewardKind::Gems || r.kind == RewardKind::Upgrade; });
    // Only the first match goes: coins, gems and a placement leave gems and the placement. Without
    // a match, all of them stay.
    if (main != rewards.end()) rewards.erase(main);
    return rewards;
}

// ---- what it costs ----

CurrencyTypeSO* ProductEntry::Currency() const { return pricingProfile ? pricingProfile->currency.get() : nullptr; }
std::string ProductEntry::CurrencyId() const { return pricingProfile ? pricingProfile->CurrencyId() : ""; }
bool ProductEntry::IsCoins() const { return dynamic_cast<CoinTypeSO*>(Currency()); }
bool ProductEntry::IsGems() const { return dynamic_cast<GemTypeSO*>(Currency()); }
int ProductEntry::SoftPrice() const { return pricingProfile ? pricingProfile->GetPrice(1) : 0; }
// The strategy is built anew for each call and lives until the end of this statement.
int ProductEntry::GetCost(int level, double utc) const { return CostStrategyFactory::Build(this)->GetCost(level, utc); }

int ProductEntry::GetDiscountPercent(double utc) const {
    int base = SoftPrice(), now = GetCost(1, utc);
    // 75 instead of 100 gives 25. 999 instead of 1000 rounds to 0 and is raised to 1, because
    // StrikePrice takes 0 to mean that there is no discount.
    return IsSoft() && now < base ? Clamp(RoundHalfEven((1 - float(now) / float(base)) * 100), 1, 100) : 0;
}

std::string ProductEntry::CurrentPrice() const { return IsSoft() ? PriceFormatter::FormatWith(Currency(), GetCost(1)) : ""; }
std::string ProductEntry::StrikePrice() const { return GetDiscountPercent() ? PriceFormatter::FormatWith(Currency(), SoftPrice()) : ""; }

// ---- the upgrade that it raises ----

std::string ProductEntry::GetUpgradeKindId() const {
    return upgradeDefinition && !Trim(upgradeDefinition->upgradeId).empty() ? upgradeDefinition->upgradeId : "";
}
// A negative maximum becomes 0, which means no cap.
int ProductEntry::GetUpgradeCap() const { return upgradeDefinition ? std::max(0, upgradeDefinition->maxLevel) : 0; }
int ProductEntry::GetUpgradeLevel() const { return UpgradeManager::Level(GetUpgradeKindId()); }
int ProductEntry::GetUpgradeNextPrice(int currentLevel) const { return IsUpgrade() ? GetEffectiveSoftPriceForLevel(SaturatingAdd(currentLevel, 1)) : 0; }

std::string ProductEntry::GetUpgradeNextDescription(int currentLevel) const {
    if (!IsUpgrade()) return "";
    std::string text = GetDisplayDescription();
    const std::string mark = "{level}", level = std::to_string(SaturatingAdd(currentLevel, 1));
    // The search goes on behind the inserted number, so each mark is replaced once. At level 3,
    // "{level}" becomes "4".
    for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += level.size()) text.replace(at, mark.size(), level);
    return text;
}

UpgradeInfo ProductEntry::GetNextUpgrade(int currentLevel) const {
    int cap = GetUpgradeCap();
    // At the cap, the next level and its price are still filled in, so callers have to look at
    // `canUpgrade` first.
    return {.nextLevel = std::max(SaturatingAdd(currentLevel, 1), 0), .cap = cap, .canUpgrade = IsUpgrade() && (cap == 0 || currentLevel < cap),
            .price = GetUpgradeNextPrice(currentLevel), .description = GetUpgradeNextDescription(currentLevel)};
}

std::string ProductEntry::GetEffectPerLevel() const {
    const std::string effect = upgradeDefinition ? upgradeDefinition->EffectInWords(1) : "";
    return effect.empty() ? "" : LocalizeFormat("UPGRADE_PER_LEVEL", effect);
}

std::string ProductEntry::GetGain() const {
    switch (GetEffectiveRewardKind()) {
        case RewardKind::Upgrade: return GetEffectPerLevel();
        case RewardKind::Coins: return "+" + IconTags::CoinWith(RewardAmount(), false);
        case RewardKind::Gems: return "+" + IconTags::GemWith(RewardAmount(), false);
        case RewardKind::Placement: return "+" + std::to_string(EnumerateRewards().front().amount);
        default: return "";
    }
}

std::string UpgradeName(std::string_view upgradeId) {
    if (auto* product = GameManager::Content().GetProductForUpgrade(upgradeId)) return product->ToProductEntry().GetDisplayName();
    std::string words = upgradeId.empty() ? "upgrade" : std::string(upgradeId);
    // Without a product, "double_coins" becomes "DOUBLE COINS", and an empty id "UPGRADE".
    std::ranges::replace(words, '_', ' ');
    return ToUpper(words);
}

std::string ProductEntry::GetAnalyticsKey() const {
    std::string upgrade = GetUpgradeKindId();
    return upgrade.empty() ? analyticsCategory : upgrade;
}

// ---- its texts ----

std::string ProductEntry::GetLocalizedName(bool strict) const {
    std::string text = TextOf(localizationKey, "name", id, strict);
    return text.empty() ? id : text;
}

std::string ProductEntry::GetLocalizedDescription(bool strict) const {
    std::string text = TextOf(descriptionKey, "description", id, strict);
    // The fallback goes from description to name to id. A strict call can therefore log two
    // warnings.
    return text.empty() ? GetLocalizedName(strict) : text;
}
