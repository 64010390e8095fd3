#include "game/store/IAPManager.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/IgnoreCase.h"
#include "game/core/Note.h"
#include "game/core/SingleInstance.h"
#include "game/economy/RewardGrantService.h"
#include "game/economy/UpgradeManager.h"
#include "game/store/ProductCatalogSO.h"

COMPONENT(IAPManager)
void IAPManager::Awake() { BecomeInstance(this); }

ProductCatalogSO* IAPManager::ProductCatalog() { return GameManager::Content().productCatalog.get(); }

// Some upgrades have a second id from earlier versions, which is raised as well.
static void GrantFollowingUpgrade(const GrantedReward& reward) {
    static const std::map<std::string, std::string, IgnoreCase> following = {
        {"pet_coin_charge", UpgradeIds::PetChargeSpeed},
        {"upgrade_blue_fragment_chance", "fragment_blue_code_fragment"},
        {"upgrade_red_fragment_chance", "fragment_red_code_fragment"},
        {"upgrade_yellow_fragment_chance", "fragment_yellow_code_fragment"},
    };
    if (auto also = following.find(reward.ItemId); also != following.end()) UpgradeManager::Instance->AddUpgrade(also->second, reward.amount);
}

static bool RunReward(const std::string& productId, const std::function<void()>& reward) {
    try {
        if (reward) reward();
        return bool(reward);
    } catch (const std::exception& error) {
        Logger::LogError(Format("[IAP] Dynamic reward exception {0}: {1}", productId, error.what()), Tags::IAP);
        return false;
    }
}

bool IAPManager::GrantRewardForProduct(const std::string& productId) {
    if (auto own = productRewards.find(productId); own != productRewards.end()) return RunReward(productId, own->second);
    auto* catalog = ProductCatalog();
    const ProductEntry* entry = catalog ? catalog->Get(productId) : nullptr;
    if (!entry) {
        Logger::LogWarning((catalog ? "[IAP] Nie znaleziono wpisu katalogu: " : "[IAP] Brak catalogu przy przyznawaniu nagrody: ") + productId, Tags::IAP);
        return false;
    }

    auto rewards = entry->EnumerateRewards();
    std::vector<int> before;
    for (GrantedReward& reward : rewards) {
        reward.SourceId = entry->id;
        if (reward.kind == RewardKind::Fragment && Trim(reward.ItemId).empty()) reward.ItemId = entry->itemId;
        before.push_back(RewardGrantService::Owned(reward));
    }
    const GrantSummary summary = RewardGrantService::Grant(rewards);

    bool given = false;                                   // the summary also contains refused rewards
    for (size_t i = 0; i < rewards.size(); i++) {
        if (RewardGrantService::Owned(rewards[i]) == before[i]) continue;
        given = true;
        if (rewards[i].kind == RewardKind::Upgrade) GrantFollowingUpgrade(rewards[i]);
    }
    Note(Tags::IAP, "[IAP] Granted via service coins={0} gems={1} fragments={2}", summary.TotalForKind(RewardKind::Coins), summary.TotalForKind(RewardKind::Gems),
         summary.TotalForKind(RewardKind::Fragment));
    return given;
}
