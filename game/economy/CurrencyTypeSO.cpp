#include "game/economy/CurrencyTypeSO.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/economy/CurrencyManager.h"
#include "game/modifiers/GameplayModifierManager.h"

void CurrencyTypeSO::Describe(Fields& f) { FIELDS(id, localizationKey, icon, tmpIconTag, amount, worldPrefab, collectSoundEvent); }

void CoinTypeSO::ApplyCurrency(IRun& run, int amount) { run.AddLocalCoins(GameplayModifierManager::CoinsFor(amount)); }
void GemTypeSO::ApplyCurrency(IRun& run, int amount) { run.AddLocalGems(amount); }

void FragmentTypeSO::ApplyCurrency(IRun&, int amount) {
    if (id.empty()) return Logger::LogWarning("[FragmentTypeSO] Missing id.");
    if (auto* wallet = CurrencyManager::OfPlayer.get()) wallet->AddCurrency(id, amount);
}

ASSET(CoinTypeSO)
ASSET(GemTypeSO)
ASSET(PetChargeTypeSO)
ASSET(FragmentTypeSO)
