// What the player has done: levels and their stars, tutorials, achievements, statistics. A level is named by its position in
// the catalogue's list. Whatever changes here is saved, unless it says otherwise.
#pragma once
#include "engine/base/event.h"
#include "game/core/GameplayState.h"

class GameContentCatalogSO;
struct ModeStatsEntry;
struct PlayerData;
struct RunResult;

class PlayerProgress {
public:
    // ---- chosen in the menus, for as long as the game runs ----
    GameMode SelectedGameMode = GameMode::LevelRun;
    bool ModifiersEnabled = false;

    // ---- levels ----
    const std::vector<int>& UnlockedLevels() const;       // ascending
    int UnlockedLevelCount() const { return int(UnlockedLevels().size()); }
    int HighestUnlockedLevel() const { return UnlockedLevels().empty() ? 0 : UnlockedLevels().back(); }
    bool IsLevelUnlocked(int levelIndex) const;
    bool IsValidLevel(int levelIndex) const { return levelIndex >= 0 && levelIndex < GetTotalLevelCount(); }
    int GetTotalLevelCount() const;
    void UnlockLevel(int levelIndex) { UnlockLevels({levelIndex}); }
    void UnlockLevels(const std::vector<int>& levelIndices);
    bool UnlockNextLevel();                               // false when all are

    int SelectedLevel() const;                            // may be a locked one
    void SetDedicatedLevel(std::optional<int> index) { _dedicatedLevel = index; }   // for one mode; the player's own selection is kept
    void SetSelectedLevel(int levelIndex);
    void SetSelectedLevelUI(int levelIndex);              // while the player browses: saved by FlushSelectionIfDirty
    void FlushSelectionIfDirty();
    int GetNextLevelInLoop(int currentLevel) const;       // among the unlocked ones; the first follows the last
    int GetPreviousLevelInLoop(int currentLevel) const;

    Event<int> OnLevelUnlocked;
    Event<int, bool> OnSelectedLevelChanged;              // and whether it is unlocked

    int GetLevelStars(int levelIndex) const;
    bool SetLevelStars(int levelIndex, int stars);        // true when they are more than before
    int GetTotalStars() const;
    int GetCompletedLevelCount() const;                   // with a star at least
    int GetReachedLevel() const;                          // the one after the last that has a star, or that one while the next is locked
    void ResetLevelProgress();                            // to the free levels; not saved

    // ---- tutorials: not saved by themselves ----
    static constexpr const char* TutorialLevelId = "tutorial_level";   // of the run that a new player begins with
    bool IsTutorialCompleted(const std::string& tutorialId) const;
    void MarkTutorialCompleted(const std::string& tutorialId);
    const std::vector<std::string>& GetCompletedTutorials() const;

    // ---- achievements ----
    const std::vector<std::string>& CompletedAchievements() const;   // in the order of their completion
    bool IsAchievementCompleted(const std::string& achievementId) const;
    bool CompleteAchievement(const std::string& achievementId);   // true when it is new
    bool ResetAchievement(const std::string& achievementId);
    void ResetAchievements();                             // not saved

    // ---- statistics of each mode ----
    const ModeStatsEntry* GetModeStats(GameMode mode) const;   // nullptr before the first run
    int GetTotalRunsAllModes() const;
    ModeStatsEntry& GetOrCreateModeStats(GameMode mode);

    bool GodMode() const { return _godMode; }             // for developers: the player can't be hurt
    void SetGodMode(bool godMode);

protected:
    PlayerProgress(PlayerData& data, const Ref<GameContentCatalogSO>& catalog) : _data(data), _catalog(catalog) {}
    void EnsureBaselineUnlocked();                        // the free levels, without events
    void RestoreLevels();                                 // after the record was read
    void RecordRun(const RunResult& result);              // into the statistics
    bool _godMode = false;
private:
    bool TryAddUnlocked(int levelIndex);
    int Neighbour(int currentLevel, int step) const;
    PlayerData& _data;
    const Ref<GameContentCatalogSO>& _catalog;
    std::optional<int> _dedicatedLevel;                   // not saved
    bool _selectionDirty = false;
};
