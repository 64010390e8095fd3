#include "game/menus/LevelUnlockService.h"
#include "game/core/calls.h"
#include "game/economy/PriceFormatter.h"
#include "game/level/LevelInfoSO.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"

COMPONENT(LevelUnlockService)

void LevelUnlockService::TryUnlock(int levelIndex, const LevelInfoSO* level) {
    auto* player = PlayerManager::Instance.get();
    if (!level || !player) return;
    if (level->IsFree()) {
        player->UnlockLevel(levelIndex);
        return OnLevelUnlocked(levelIndex);
    }
    if (!level->CanAfford()) return Refuse(levelIndex, *level);

    const std::string question = Localize(level->IsGems() ? "DIALOG_UNLOCK_LEVEL_GEMS_BODY" : "DIALOG_UNLOCK_LEVEL_COINS_BODY", "Unlock this level for {0}?");
    DialogArgs dialog{.Title = Localize("DIALOG_UNLOCK_LEVEL_TITLE", "Unlock Level"), .Message = FillIn(question, level->GetFormattedPrice())};
    dialog.OnConfirm = [self = Ref(this), levelIndex, level = Ref(level)] { self->Buy(levelIndex, *level); };
    dialog.OnCancel = [] {};
    ShowScreen(ScreenNames::Dialog, dialog);
}

void LevelUnlockService::Buy(int levelIndex, const LevelInfoSO& level) {
    auto* player = PlayerManager::Instance.get();
    if (player->IsLevelUnlocked(levelIndex)) return;      // a second tap on the same button
    auto unlock = [&] { player->UnlockLevel(levelIndex); return true; };
    if (player->Trade(level, unlock) != TradeResult::Done) return Refuse(levelIndex, level);   // the money went elsewhere meanwhile
    level.TellSpent(level.Id(), "level");
    OnLevelUnlocked(levelIndex);
}

void LevelUnlockService::Refuse(int levelIndex, const LevelInfoSO& level) {
    DialogArgs dialog;
    if (level.IsGems()) {
        dialog.Title = Localize("ERROR_NOT_ENOUGH_GEMS_TITLE", "Not enough gems");
        dialog.Message = Localize("ERROR_NOT_ENOUGH_GEMS_BODY", "You don't have enough gems to unlock this level.");
    } else {
        dialog.Title = Localize("ERROR_NOT_ENOUGH_COINS_TITLE", "Not enough coins");
        dialog.Message = Localize("ERROR_NOT_ENOUGH_COINS_BODY", "You don't have enough coins to unlock this level.");
    }
    const int missing = level.Cost() - level.GetPlayerCurrencyAmount();
    dialog.Message = FillIn(dialog.Message, PriceFormatter::FormatWith(level.CurrencyId(), missing));
    PlaySfx("refused");
    ShowScreen(ScreenNames::Dialog, dialog);
    OnUnlockFailed(levelIndex, "Not enough " + level.CurrencyId());
}
