#include "game/profile/PlayerProgress.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/Note.h"
#include "game/core/PlayerEvents.h"
#include "game/core/RunResult.h"
#include "game/core/Saturate.h"
#include "game/core/calls.h"
#include "game/profile/PlayerData.h"
#include <algorithm>

// ---- unlocked levels: kept in ascending order ----

const std::vector<int>& PlayerProgress::UnlockedLevels() const { return _data.unlockedLevels; }
bool PlayerProgress::IsLevelUnlocked(int levelIndex) const { return std::ranges::binary_search(_data.unlockedLevels, levelIndex); }
int PlayerProgress::GetTotalLevelCount() const { return _catalog ? _catalog->LevelCount() : 0; }

static bool InsertLevel(std::vector<int>& levels, int levelIndex) {
    auto place = std::ranges::lower_bound(levels, levelIndex);
    if (levelIndex < 0 || (place != levels.end() && *place == levelIndex)) return false;
    levels.insert(place, levelIndex);
    return true;
}

bool PlayerProgress::TryAddUnlocked(int levelIndex) {
    if (!InsertLevel(_data.unlockedLevels, levelIndex)) return false;
    OnLevelUnlocked(levelIndex);
    if (IRun* run = IRun::Current()) run->Events.RaiseLevelsUnlocked();
    return true;
}

void PlayerProgress::UnlockLevels(const std::vector<int>& levelIndices) {
    std::string names;
    bool anyNew = false;
    for (int index : levelIndices) {
        anyNew |= TryAddUnlocked(index);
        names += (names.empty() ? "" : ", ") + std::to_string(index);
    }
    if (!anyNew) return;
    Note(Tags::Player, "[PlayerManager] Unlocked levels: {0}", names);
    SaveProfile();
}

bool PlayerProgress::UnlockNextLevel() {
    int next = HighestUnlockedLevel() + 1;
    if (!IsValidLevel(next)) return false;
    UnlockLevel(next);
    return true;
}

void PlayerProgress::EnsureBaselineUnlocked() {
    if (_catalog) for (int index : _catalog->FreeLevels()) InsertLevel(_data.unlockedLevels, index);
    _data.selectedLevel = std::max(_data.selectedLevel, 0);
}

void PlayerProgress::RestoreLevels() {
    std::erase_if(_data.unlockedLevels, [](int index) { return index < 0; });
    std::ranges::sort(_data.unlockedLevels);
    EnsureBaselineUnlocked();
    // The map may have been left at a locked level: the player's place is the last one before it.
    if (!IsLevelUnlocked(_data.selectedLevel)) {
        TryAddUnlocked(0);
        _data.selectedLevel = *std::prev(std::ranges::upper_bound(_data.unlockedLevels, _data.selectedLevel));
    }
    _selectionDirty = false;
}

void PlayerProgress::ResetLevelProgress() {
    _data.unlockedLevels.clear();
    _data.selectedLevel = 0;
    _selectionDirty = false;
    EnsureBaselineUnlocked();
}

// ---- the chosen level ----

int PlayerProgress::SelectedLevel() const { return _dedicatedLevel.value_or(_data.selectedLevel); }

void PlayerProgress::SetSelectedLevel(int levelIndex) {
    _dedicatedLevel.reset();
    int previous = std::exchange(_data.selectedLevel, std::max(levelIndex, 0));
    bool unlocked = IsLevelUnlocked(_data.selectedLevel);
    _selectionDirty |= _data.selectedLevel != previous;
    Note(Tags::Player, "[PlayerManager] Selected level {0} (unlocked={1})", _data.selectedLevel, unlocked);
    OnSelectedLevelChanged(_data.selectedLevel, unlocked);
    FlushSelectionIfDirty();
}

void PlayerProgress::SetSelectedLevelUI(int levelIndex) {
    levelIndex = std::max(levelIndex, 0);
    if (levelIndex == SelectedLevel()) return;
    _dedicatedLevel.reset();
    _data.selectedLevel = levelIndex;
    _selectionDirty = true;
    Note(Tags::Player, "[PlayerManager] Selected level UI {0}", levelIndex);
    OnSelectedLevelChanged(levelIndex, IsLevelUnlocked(levelIndex));
}

void PlayerProgress::FlushSelectionIfDirty() { if (std::exchange(_selectionDirty, false)) SaveProfile(); }

int PlayerProgress::Neighbour(int currentLevel, int step) const {
    auto& levels = UnlockedLevels();
    if (levels.empty()) return 0;
    int count = int(levels.size()), place = int(std::ranges::find(levels, currentLevel) - levels.begin());
    if (place == count) return step > 0 ? levels.front() : levels.back();
    return levels[size_t((place + step + count) % count)];
}
int PlayerProgress::GetNextLevelInLoop(int currentLevel) const { return Neighbour(currentLevel, 1); }
int PlayerProgress::GetPreviousLevelInLoop(int currentLevel) const { return Neighbour(currentLevel, -1); }

// ---- stars ----

int PlayerProgress::GetLevelStars(int levelIndex) const {
    auto entry = std::ranges::find(_data.levelStars, levelIndex, &LevelStarEntry::levelIndex);
    return entry == _data.levelStars.end() ? 0 : std::max(entry->stars, 0);
}

bool PlayerProgress::SetLevelStars(int levelIndex, int stars) {
    if (levelIndex < 0 || stars <= GetLevelStars(levelIndex)) return false;
    auto entry = std::ranges::find(_data.levelStars, levelIndex, &LevelStarEntry::levelIndex);
    bool isFirst = entry == _data.levelStars.end();
    if (isFirst) _data.levelStars.push_back({levelIndex, stars}); else entry->stars = stars;
    Note(Tags::Player, "[PlayerManager] Level {0} stars: {1} ({2})", levelIndex, stars, isFirst ? "first" : "new best");
    SaveProfile();
    return true;
}

int PlayerProgress::GetTotalStars() const {
    int total = 0;
    for (auto& entry : _data.levelStars) total += std::max(entry.stars, 0);
    return total;
}
int PlayerProgress::GetCompletedLevelCount() const { return int(std::ranges::count_if(_data.levelStars, [](auto& e) { return e.stars > 0; })); }
int PlayerProgress::GetReachedLevel() const {
    int finished = -1;
    for (auto& level : _data.levelStars) if (level.stars > 0 && IsValidLevel(level.levelIndex)) finished = std::max(finished, level.levelIndex);
    return IsLevelUnlocked(finished + 1) ? finished + 1 : std::max(finished, 0);
}

// ---- tutorials and achievements ----

static bool Has(const std::vector<std::string>& ids, const std::string& id) { return std::ranges::find(ids, id) != ids.end(); }

const std::vector<std::string>& PlayerProgress::GetCompletedTutorials() const { return _data.completedTutorials; }
bool PlayerProgress::IsTutorialCompleted(const std::string& tutorialId) const { return Has(_data.completedTutorials, tutorialId); }

void PlayerProgress::MarkTutorialCompleted(const std::string& tutorialId) {
    if (tutorialId.empty() || IsTutorialCompleted(tutorialId)) return;
    _data.completedTutorials.push_back(tutorialId);
    Note(Tags::Player, "[PlayerManager] Tutorial '{0}' marked as completed.", tutorialId);
}

const std::vector<std::string>& PlayerProgress::CompletedAchievements() const { return _data.completedAchievements; }
bool PlayerProgress::IsAchievementCompleted(const std::string& achievementId) const { return Has(_data.completedAchievements, achievementId); }

bool PlayerProgress::CompleteAchievement(const std::string& achievementId) {
    if (achievementId.empty() || IsAchievementCompleted(achievementId)) return false;
    _data.completedAchievements.push_back(achievementId);
    Note(Tags::Player, "[PlayerManager] Achievement completed: {0}", achievementId);
    SaveProfile();
    return true;
}

bool PlayerProgress::ResetAchievement(const std::string& achievementId) {
    if (!std::erase(_data.completedAchievements, achievementId)) return false;
    Note(Tags::Player, "[PlayerManager] Achievement reset: {0}", achievementId);
    SaveProfile();
    return true;
}

void PlayerProgress::ResetAchievements() { _data.completedAchievements.clear(); }

// ---- statistics ----

const ModeStatsEntry* PlayerProgress::GetModeStats(GameMode mode) const {
    auto entry = std::ranges::find(_data.modeStats, EnumName(mode), &ModeStatsEntry::mode);
    return entry == _data.modeStats.end() ? nullptr : &*entry;
}

int PlayerProgress::GetTotalRunsAllModes() const {
    int runs = 0;
    for (GameMode mode : {GameMode::LevelRun, GameMode::Modifiers, GameMode::Endless})
        if (auto* stats = GetModeStats(mode)) runs = SaturatingAdd(runs, stats->totalRuns);
    return runs;
}

ModeStatsEntry& PlayerProgress::GetOrCreateModeStats(GameMode mode) {
    auto entry = std::ranges::find(_data.modeStats, EnumName(mode), &ModeStatsEntry::mode);
    return entry == _data.modeStats.end() ? _data.modeStats.emplace_back(ModeStatsEntry{.mode = EnumName(mode)}) : *entry;
}

static void Count(int& total, int more) { total = SaturatingAdd(total, std::max(more, 0)); }
template <class T> static void KeepBest(T& best, T value) { if (value > best) best = value; }

void PlayerProgress::RecordRun(const RunResult& run) {
    if (!run.reports) return;
    ModeStatsEntry& stats = GetOrCreateModeStats(run.mode);

    // What each level gives, or a try that the player broke off: it stays, however the run ends.
    if (run.mode == GameMode::LevelRun) KeepBest(stats.uniqueLevelsCompleted, GetCompletedLevelCount());
    if (run.mode == GameMode::Endless) {
        stats.totalDistance += run.distance;
        KeepBest(stats.bestDistance, run.distance);
    }
    if (run.mode == GameMode::Modifiers) {                // the next level has other rules
        KeepBest(stats.maxChaosLevel, run.modifierImpact);
        KeepBest(stats.modifiersDiscovered, run.modifiersUsed);
    }
    if (!run.runIsOver) return;

    const bool won = run.end == RunEnd::LevelComplete || (run.end == RunEnd::Quit && run.mode != GameMode::Endless && run.levelsCompleted > 0);
    Count(stats.totalRuns, 1);
    Count(stats.totalWins, won);
    Count(stats.totalCoinsEarned, run.coins);
    stats.totalPlayTime += run.runTime;
    if (run.mode == GameMode::Endless) KeepBest(stats.bestCoinsInRun, run.coins);
    SaveProfile();
}

void PlayerProgress::SetGodMode(bool godMode) {
    if (godMode == _godMode) return;
    _godMode = godMode;
    Note(Tags::Player, "[PlayerManager] GodMode => {0}", godMode);
    EventBus::Instance().Publish(PlayerEvents::PlayerGodModeChangedEvent{.GodMode = godMode});
}
