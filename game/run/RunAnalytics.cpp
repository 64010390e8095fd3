#include "game/run/RunAnalytics.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/RunResult.h"
#include "game/core/Saturate.h"
#include "game/economy/CurrencyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"

static std::string LevelName(const GameplayManager& run) { return run.levelConfig ? run.levelConfig->name : "unknown"; }

static UserProperties PropertiesOf(const PlayerManager& player) {
    return {player.SelectedGameMode, player.Currency().Coins(), player.GetTotalRunsAllModes(), player.IsTutorialCompleted(PlayerProgress::TutorialLevelId),
            int(player.UnlockedCharacters().size())};
}

void RunAnalytics::TellRunStart(const GameplayManager& run) {
    if (!run.rules.reports) return;
    auto* player = PlayerManager::Instance.get();
    AnalyticsManager::LogRunStart(RunSessionManager::Ensure().RunId, LevelName(run), player ? player->SelectedCharacter() : "", player ? player->SelectedPet() : "",
                                  EnumName(run.CurrentGameMode));
    if (player) AnalyticsManager::SyncUserProperties(PropertiesOf(*player));
}

void RunAnalytics::TellLevelStart(const GameplayManager& run) {
    auto* player = PlayerManager::Instance.get();
    if (run.rules.reports) AnalyticsManager::LogLevelStart(LevelName(run), player ? player->SelectedLevel() : -1);
}

void RunAnalytics::TellLifeLost(const GameplayManager& run, const std::string& cause) {
    auto& session = RunSessionManager::Ensure();
    auto* sequences = run.levelGenerator ? run.levelGenerator->SequenceController() : nullptr;
    AnalyticsManager::LogLifeLost(cause, run.Lives, session.CurrentSegmentTag, sequences ? sequences->ConsecutiveHard() : 0, run.SessionRunTime(), session.CurrentPrefabName);
}

void RunAnalytics::TellRunEnd(const RunResult& r) {
    if (!r.reports) return;
    if (r.end == RunEnd::GameOver) AnalyticsManager::LogLevelFail(r.levelName, r.score, r.runTime, r.reason);
    AnalyticsManager::LogRunEnd(r.runId, r.reason, r.score, r.runTime, r.segmentsSpawned, r.livesLost, r.hardStreak, r.breathers);
}
