// Notices when the player has reached a goal, rewards him and tells him so.
//
//     for (auto& goal : *AchievementManager::Instance->Database()->GetAchievements(mode)) ... GetProgress(goal.get())
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/achievements/AchievementDatabaseSO.h"

class PlayerManager;
struct RunResult;

class AchievementManager final : public Component {
public:
    static inline Ref<AchievementManager> Instance;

    AchievementDatabaseSO* Database() const { return database.get(); }
    std::vector<AchievementDefinitionSO*> Definitions() const;
    float GetProgress(const AchievementDefinitionSO* def) const;   // 0 to 1; a secret one is either 0 or 1
    static float GetStatValue(AchievementStat stat, GameMode mode, const PlayerManager& pm);

    void EvaluateAll();                                   // runs automatically after each run
    void TryUnlockById(const std::string& achievementId); // unlocks it whatever its threshold
    void SyncCompletedToGPG();                            // reports all completed ones to the games service again
    Event<AchievementDefinitionSO*> OnAchievementUnlocked;

    void Awake() override;
    void Describe(Fields& f);
private:
    void HearResult(const RunResult&) { EvaluateAll(); }
    void EvaluateMode(GameMode mode, const PlayerManager& pm);
    void EvaluateMeta(const PlayerManager& pm);
    void Unlock(AchievementDefinitionSO& def);
    void ReportToGPG(const AchievementDefinitionSO& def);

    Ref<AchievementDatabaseSO> database;
};
