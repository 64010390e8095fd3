#include "game/hud/NextGoal.h"
#include "game/core/RunResult.h"
#include "game/core/calls.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerManager.h"

NextGoal NextGoal::After(const RunResult& run) {
    if (run.IsRecord()) return {GoalKind::NewRecord};
    NextGoal goal;
    if (run.metresToGate) goal = {GoalKind::Gate, float(*run.metresToGate)};
    else if (run.recordBefore > run.distance) goal = {GoalKind::Record, run.recordBefore - run.distance};

    const auto* player = PlayerManager::Instance.get();
    const std::optional<float> toHatch = player ? player->MetresToHatch() : std::nullopt;   // already includes this run
    if (!toHatch) return goal;
    if (*toHatch > 0) return goal.kind == GoalKind::None || *toHatch < goal.metres ? NextGoal{GoalKind::Hatch, *toHatch} : goal;
    return player->FindEggDefinition(player->SelectedEggId())->HatchPrice().CanAfford() ? NextGoal{GoalKind::EggReady} : goal;
}

std::string NextGoal::Text() const {
    auto withMetres = [this](const std::string& text) { return FillIn(text, int(std::ceil(metres))); };
    switch (kind) {
        case GoalKind::NewRecord: return Localize("SUMMARY_RECORD");
        case GoalKind::Gate: return metres > 0 ? withMetres(Localize("SUMMARY_TO_GATE")) : Localize("SUMMARY_AT_GATE");
        case GoalKind::Record: return withMetres(Localize("SUMMARY_TO_RECORD"));
        case GoalKind::EggReady: return Localize("SUMMARY_EGG_READY");
        case GoalKind::Hatch: return withMetres(Localize("SUMMARY_TO_HATCH"));
        case GoalKind::None: break;
    }
    return "";
}
