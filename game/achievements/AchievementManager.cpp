/*
 * Decides when achievements are reached and carries out what follows. EvaluateAll compares the
 * profile's stats with the thresholds, mode by mode, and TryUnlockById serves code that names an
 * achievement directly. Both paths end in Unlock, which goes on only if the profile accepts the
 * completion. What is completed is asked of PlayerManager and not stored here; the database only
 * describes the achievements.
 */
#include "game/achievements/AchievementManager.h"
#include "game/achievements/AchievementNotices.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/IGamesService.h"
#include "game/core/IRun.h"
#include "game/core/Note.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"
#include "game/economy/BaseRewardConfigSO.h"
#include "game/economy/RewardGrantService.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"

// GetAchievements returns a list for each of these, which is why its result is dereferenced below
// without a check. A mode added here needs a case there as well.
static constexpr GameMode Modes[] = {GameMode::LevelRun, GameMode::Endless, GameMode::Modifiers};

COMPONENT(AchievementManager)
void AchievementManager::Describe(Fields& f) { FIELDS(database); }

void AchievementManager::Awake() {
    // A second manager leaves before it subscribes, so it does not handle results as well.
    if (!BecomeInstance(this)) return;
    IRun::OnResult.Add(this, &AchievementManager::HearResult);   // called after the profile's handler, which counts the run
    if (!database) Logger::LogWarning("[AchievementManager] No AchievementDatabase assigned!", Tags::Player);
}

std::vector<AchievementDefinitionSO*> AchievementManager::Definitions() const {
    return database ? database->Definitions() : std::vector<AchievementDefinitionSO*>();
}

// ---- how far the player is ----

float AchievementManager::GetStatValue(AchievementStat stat, GameMode mode, const PlayerManager& pm) {
    auto* stats = pm.GetModeStats(mode);
    return stats ? stats->GetValue(stat) : 0;
}

float AchievementManager::GetProgress(const AchievementDefinitionSO* def) const {
    PlayerManager* pm = PlayerManager::Instance.get();
    if (!pm || !def || !database) return 0;
    // Asked before the stats, so a completed achievement shows 1 whatever its threshold or stat is
    // now.
    if (pm->IsAchievementCompleted(def->id)) return 1;
    // Also prevents a division by zero below.
    if (def->threshold <= 0) return 0;
    float progress = 0;                                   // if several modes list it, the last one counts
    // A stat of 30 with a threshold of 40 gives 0.75, and 50 is held at 1. An achievement that no
    // mode lists, such as one found only among the secret ones, stays at 0 until it is completed.
    for (GameMode mode : Modes)
        for (auto& entry : *database->GetAchievements(mode)) if (entry == def) progress = Clamp01(GetStatValue(def->stat, mode, *pm) / def->threshold);
    return progress;
}

// ---- reaching them ----

void AchievementManager::EvaluateAll() {
    PlayerManager* pm = PlayerManager::Instance.get();
    if (!pm || !database) return;
    for (GameMode mode : Modes) EvaluateMode(mode, *pm);
    // Comes last, so that achievements unlocked by the loop above can already count towards the
    // meta one.
    EvaluateMeta(*pm);
}

void AchievementManager::EvaluateMode(GameMode mode, const PlayerManager& pm) {
    auto* stats = pm.GetModeStats(mode);
    if (!stats) return;
    // Reaching the threshold exactly is enough: with a threshold of 10, a stat of 10 unlocks it.
    for (auto& def : *database->GetAchievements(mode))
        if (def && !pm.IsAchievementCompleted(def->id) && stats->GetValue(def->stat) >= def->threshold) Unlock(*def);
}

void AchievementManager::EvaluateMeta(const PlayerManager& pm) {
    auto* meta = database->metaAchievement.get();
    if (!meta) return;
    // One open achievement is enough to stop, and secret ones count as well. The meta achievement
    // is left out because it would wait for itself, and those without an id because they have
    // nothing to be looked up by in the profile.
    for (auto* def : Definitions()) if (def != meta && !def->id.empty() && !pm.IsAchievementCompleted(def->id)) return;
    Unlock(*meta);
}

// Looks at neither stat nor threshold, and does nothing for an unknown id. It does not check the
// meta achievement either; that happens in EvaluateAll.
void AchievementManager::TryUnlockById(const std::string& achievementId) {
    if (auto* def = database ? database->Get(achievementId) : nullptr) Unlock(*def);
}

void AchievementManager::Unlock(AchievementDefinitionSO& def) {
    // The completion is recorded before anything is granted, and a refusal ends the method.
    // EvaluateMeta relies on this, as it calls Unlock without asking whether the meta achievement
    // is already completed.
    if (!PlayerManager::Instance || !PlayerManager::Instance->CompleteAchievement(def.id)) return;
    if (def.reward) RewardGrantService::Grant(def.reward->EnumerateRewards(0));
    ReportToGPG(def);
    AnalyticsManager::LogAchievementUnlocked(def.id);
    Note(Tags::Player, "[AchievementManager] Unlocked: {0}", def.id);
    if (AchievementNotices::Instance) AchievementNotices::Instance->Show(def);
    // Listeners are called last, when the completion is recorded and the reward has been passed
    // on.
    OnAchievementUnlocked(&def);
}

// ---- the games service ----

void AchievementManager::SyncCompletedToGPG() {
    PlayerManager* pm = PlayerManager::Instance.get();
    // Reports all completed achievements, including those reached while the player was signed out.
    // Without a sign-in, each of them ends in a logged warning instead.
    if (pm) for (auto* def : Definitions()) if (pm->IsAchievementCompleted(def->id)) ReportToGPG(*def);
}

void AchievementManager::ReportToGPG(const AchievementDefinitionSO& def) {
    const std::string& id = def.gpgAchievementId;
    // Returns nothing, so `return skip(...)` can log the reason and leave in one statement.
    auto skip = [](const std::string& why) { Logger::LogWarning("[AchievementManager] GPG skip: " + why, Tags::Player); };
    if (id.empty()) return skip("empty gpgAchievementId for '" + def.id + "'");
    auto* games = ServiceLocator::Get<IGamesService>();
    if (!games) return skip("PlayGamesPlatform.Instance is null");
    if (!games->IsSignedIn()) return skip("not authenticated. Achievement '" + id + "' NOT reported.");
    Note(Tags::Player, "[AchievementManager] GPG reporting: '{0}' for '{1}'", id, def.id);
    // The answer may come after this method has returned, so the callback holds its own copy of
    // the id instead of a reference into `def`.
    games->UnlockAchievement(id).Then(this, [id](GamesStatus status) {
        if (status == GamesStatus::Success) Note(Tags::Player, "[AchievementManager] GPG unlocked OK: {0}", id);
        else Logger::LogWarning("[AchievementManager] GPG unlock FAILED: " + id, Tags::Player);
    });
}
