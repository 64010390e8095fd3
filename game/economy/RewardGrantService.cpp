#include "game/economy/RewardGrantService.h"
#include "engine/base/format.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/Saturate.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/UpgradeManager.h"

int GrantSummary::TotalForKind(std::string_view key) const {
    auto found = ByKind.find(key);
    return found == ByKind.end() ? 0 : found->second;
}

std::map<std::string, int, IgnoreCase> GrantSummary::GetDetailsForKind(RewardKind kind) const {
    std::map<std::string, int, IgnoreCase> items;
    const std::string prefix = std::string(IdOf(kind)) + ":";
    for (auto& [key, amount] : ByKind) if (EqualsIgnoreCase(key.substr(0, prefix.size()), prefix)) items[key.substr(prefix.size())] = amount;
    return items;
}

void GrantSummary::Add(const std::string& key, int amount) { ByKind[key] = SaturatingAdd(ByKind[key], amount); }
std::string GrantSummary::ToString() const { return Format("GrantSummary(ByKind={0} kinds)", ByKind.size()); }

static void GrantPlacement(const GrantedReward& reward) {
    if (Trim(reward.ItemId).empty())
        return Logger::LogWarning(Format("[RewardGrant] Placement reward missing ItemId (amount={0})", reward.amount), Tags::IAP);
    if (auto* items = PlaceableInventory::OfPlayer.get()) items->Add(reward.ItemId, reward.amount);
    Note(Tags::IAP, "[RewardGrant] Placement granted: {0} x{1}", reward.ItemId, reward.amount);
}

static void GrantUpgrade(const GrantedReward& reward) {
    if (UpgradeManager::Instance && !Trim(reward.ItemId).empty()) {
        UpgradeManager::Instance->AddUpgrade(reward.ItemId, reward.amount);
        return Note(Tags::IAP, "[RewardGrant] Upgrade granted: {0} x{1}", reward.ItemId, reward.amount);
    }
    Logger::LogWarning(Format("[RewardGrant] Upgrade reward missing ItemId or UpgradeManager not available (amount={0})", reward.amount), Tags::IAP);
}

int RewardGrantService::Owned(const GrantedReward& reward) {
    auto* wallet = CurrencyManager::OfPlayer.get();
    auto* items = PlaceableInventory::OfPlayer.get();
    switch (reward.kind) {
        case RewardKind::Coins: return wallet ? wallet->Coins() : 0;
        case RewardKind::Gems: return wallet ? wallet->Gems() : 0;
        case RewardKind::Fragment: return wallet ? wallet->GetCurrency(reward.ItemId) : 0;
        case RewardKind::Placement: return items ? items->GetCount(reward.ItemId) : 0;
        case RewardKind::Upgrade: return UpgradeManager::Level(reward.ItemId);
        case RewardKind::RemoveAds: case RewardKind::None: break;
    }
    return 0;
}

GrantSummary RewardGrantService::Grant(const std::vector<GrantedReward>& rewards) {
    GrantSummary summary;
    auto* wallet = CurrencyManager::OfPlayer.get();
    for (const GrantedReward& reward : rewards) {
        if (reward.kind == RewardKind::None) {
            Logger::LogWarning(Format("[RewardGrant] No RewardKind for reward (id={0}, amount={1})", reward.GetId(), reward.amount), Tags::IAP);
            summary.Add(reward.GetId(), reward.amount);
            continue;
        }
        if (reward.kind == RewardKind::RemoveAds) Note(Tags::IAP, "[RewardGrant] RemoveAds granted (amount={0})", reward.amount);
        else if (reward.amount <= 0) continue;

        switch (reward.kind) {
            case RewardKind::Coins: if (wallet) wallet->AddCoins(reward.amount); break;
            case RewardKind::Gems: if (wallet) wallet->AddGems(reward.amount); break;
            case RewardKind::Fragment: if (wallet && !Trim(reward.ItemId).empty()) wallet->AddCurrency(reward.ItemId, reward.amount); break;
            case RewardKind::Placement: GrantPlacement(reward); break;
            case RewardKind::Upgrade: GrantUpgrade(reward); break;
            case RewardKind::RemoveAds: case RewardKind::None: break;
        }
        const std::string kind = IdOf(reward.kind);
        summary.Add(kind, reward.amount);
        if (!Trim(reward.ItemId).empty()) summary.Add(kind + ":" + reward.ItemId, reward.amount);
    }
    return summary;
}
