#include "game/economy/CurrencyTypeSO.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/run/GameplayManager.h"

void CurrencyTypeSO::Describe(Fields& f) { FIELDS(id, localizationKey, icon, tmpIconTag, amount, worldPrefab, collectSoundEvent); }

void CoinTypeSO::ApplyCurrency(GameplayManager& run, int amount) { run.AddLocalCoins(RoundHalfEven(GameplayModifierManager::CoinMultiplier() * float(amount))); }
void GemTypeSO::ApplyCurrency(GameplayManager& run, int amount) { run.AddLocalGems(amount); }

ASSET(CoinTypeSO)
ASSET(GemTypeSO)
