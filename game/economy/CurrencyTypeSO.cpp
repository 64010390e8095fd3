#include "game/economy/CurrencyTypeSO.h"
#include "game/core/IRun.h"
#include "game/modifiers/GameplayModifierManager.h"

void CurrencyTypeSO::Describe(Fields& f) { FIELDS(id, localizationKey, icon, tmpIconTag, amount, worldPrefab, collectSoundEvent); }

void CoinTypeSO::ApplyCurrency(IRun& run, int amount) { run.AddLocalCoins(RoundHalfEven(GameplayModifierManager::CoinMultiplier() * float(amount))); }
void GemTypeSO::ApplyCurrency(IRun& run, int amount) { run.AddLocalGems(amount); }

ASSET(CoinTypeSO)
ASSET(GemTypeSO)
