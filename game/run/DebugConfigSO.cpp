#include "game/run/DebugConfigSO.h"
#include "game/core/TimeManager.h"

ASSET(DebugConfigSO)
void DebugConfigSO::Describe(Fields& f) {
    FIELDS(InstantWin, InstantLose, AddCoins, AddGems, ForceTutorial, UseDebugSlowMo, DebugSlowMoScale, ShowPlayerIsGroundedIndicator, ShowPetIsGroundedIndicator);
}

void DebugManager::ApplyTime() const {
    auto* time = TimeManager::Instance.get();
    if (!DebugConfig || !time) return;
    if (DebugConfig->UseDebugSlowMo) time->SetDebugSlowMo(Clamp(DebugConfig->DebugSlowMoScale, 0.01f, 1.f));
    else time->DisableDebugSlowMo();
}

void DebugManager::ResetFlags() {
    if (auto* c = DebugConfig.get()) c->InstantWin = c->InstantLose = c->AddCoins = c->AddGems = c->ForceTutorial = false;
}
