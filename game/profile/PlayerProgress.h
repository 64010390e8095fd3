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
    const std::vector<int>& UnlockedLevels() const;       // in ascending order
    int UnlockedLevelCount() const { return int(UnlockedLevels().size()); }
    int HighestUnlockedLevel() const { return UnlockedLevels().empty() ? 0 : UnlockedLevels().back(); }
    bool IsLevelUnlocked(int levelIndex) const;
    bool IsValidLevel(int levelIndex) const { return levelIndex >= 0 && levelIndex < GetTotalLevelCount(); }
    int GetTotalLevelCount() const;
    void UnlockLevel(int levelIndex) { UnlockLevels({levelIndex}); }
    void UnlockLevels(const std::vector<int>& levelIndices);
    bool UnlockNextLevel();                               // returns false if all levels are unlocked

    int SelectedLevel() const;                            // it may be a locked level
    void SetDedicatedLevel(std::optional<int> index) { _dedicatedLevel = index; }   // used by one mode. The player's own selection is kept
    void SetSelectedLevel(int levelIndex);
    void SetSelectedLevelUI(int levelIndex);              // used while the player browses. FlushSelectionIfDirty saves it
    void FlushSelectionIfDirty();
    int GetNextLevelInLoop(int currentLevel) const;       // looks among the unlocked levels. The first follows the last
    int GetPreviousLevelInLoop(int currentLevel) const;

    Event<int> OnLevelUnlocked;
    Event<int, bool> OnSelectedLevelChanged;              // passes the level and whether it is unlocked

    int GetLevelStars(int levelIndex) const;
    bool SetLevelStars(int levelIndex, int stars);        // returns true if they are more than before
    int GetTotalStars() const;
    int GetCompletedLevelCount() const;                   // counts levels with at least one star
    int GetReachedLevel() const;                          // the one after the last that has a star, or that one while the next is locked
    void ResetLevelProgress();                            // locks all but the free levels, without saving

    // ---- tutorials: not saved by themselves ----
    static constexpr const char* TutorialLevelId = "tutorial_level";   // the run with which a new player begins
    bool IsTutorialCompleted(const std::string& tutorialId) const;
    void MarkTutorialCompleted(const std::string& tutorialId);
    const std::vector<std::string>& GetCompletedTutorials() const;

    // ---- achievements ----
    const std::vector<std::string>& CompletedAchievements() const;   // has the order of their completion
    bool IsAchievementCompleted(const std::string& achievementId) const;
    bool CompleteAchievement(const std::string& achievementId);   // returns true if the achievement is new
    bool ResetAchievement(const std::string& achievementId);
    void ResetAchievements();                             // does not save

    // ---- statistics of each mode ----
    const ModeStatsEntry* GetModeStats(GameMode mode) const;   // nullptr before the first run
    int GetTotalRunsAllModes() const;
    ModeStatsEntry& GetOrCreateModeStats(GameMode mode);

    bool GodMode() const { return _godMode; }             // for developers: the player can't be hurt
    void SetGodMode(bool godMode);

protected:
    PlayerProgress(PlayerData& data, const Ref<GameContentCatalogSO>& catalog) : _data(data), _catalog(catalog) {}
    void EnsureBaselineUnlocked();                        // unlocks the free levels, without events
    void RestoreLevels();                                 // has to be called after the record was read
    void RecordRun(const RunResult& result);              // counts the run in the statistics
    bool _godMode = false;
private:
    bool TryAddUnlocked(int levelIndex);
    int Neighbour(int currentLevel, int step) const;
    PlayerData& _data;
    const Ref<GameContentCatalogSO>& _catalog;
    std::optional<int> _dedicatedLevel;                   // not saved
    bool _selectionDirty = false;
};
