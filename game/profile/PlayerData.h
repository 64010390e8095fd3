// The player's profile as it is stored: JSON whose keys are the names and the order of these fields. A record of any earlier
// version is brought up to date by MigrateIfNeeded.
#pragma once
#include "game/core/RunResult.h"
#include "game/economy/StoredAmounts.h"
#include "game/profile/AchievementStat.h"

struct LevelStarEntry { int levelIndex = 0, stars = 0; void Describe(Fields& f); };
struct PetProgressEntry { std::string petId; int xp = 0, stage = 0; void Describe(Fields& f); };
struct OwnedEggEntry { std::string eggId; float progress = 0; void Describe(Fields& f); };   // `progress` is the distance run with the egg
struct HighScoreEntry { std::string mode; int score = 0; void Describe(Fields& f); };

struct ModeStatsEntry {
    std::string mode;                                     // name of a GameMode
    int totalRuns = 0, totalWins = 0, totalCoinsEarned = 0;
    float totalPlayTime = 0;                              // seconds
    int uniqueLevelsCompleted = 0;
    float bestDistance = 0, totalDistance = 0;
    int bestCoinsInRun = 0, maxChaosLevel = 0, modifiersDiscovered = 0;
    float GetValue(AchievementStat stat) const;
    void Describe(Fields& f);
};

struct PlayerData {
    static constexpr int CurrentVersion = 13;
    int version = CurrentVersion;

    // ---- what the player has, and wears ----
    std::vector<std::string> unlockedSkins, unlockedCharacterSkins, unlockedPetSkins, unlockedCharacters;
    std::string selectedCharacter, selectedCharacterSkin;
    std::vector<std::string> ownedPets;
    std::string selectedPet, selectedPetSkin, selectedEggId;
    std::vector<std::string> unlockedPets;                // only used before version 13: now they are in ownedPets

    // ---- what the player has done ----
    std::vector<int> unlockedLevels;                      // positions in the catalogue's list
    int selectedLevel = 0;
    std::vector<std::string> completedAchievements, completedTutorials;
    int highScore = 0;                                    // only used before version 7
    std::vector<HighScoreEntry> highScores;
    std::vector<ModeStatsEntry> modeStats;

    // ---- what the player owns ----
    int gems = 0, coins = 0;                              // copies of the amounts in `currencies`; before version 4 the only ones
    std::vector<CurrencyEntry> currencies;
    std::vector<PlaceableEntry> placeables;
    std::vector<UpgradeLevelEntry> upgradeLevels;
    std::vector<std::string> collectedExploits;           // only used before version 10
    std::vector<std::string> exploitInventory;
    int exploitSlotCount = 3;

    std::vector<LevelStarEntry> levelStars;
    std::vector<PetProgressEntry> petProgress;
    std::vector<OwnedEggEntry> ownedEggs;
    std::optional<RunResult> unpaidRun;                   // what the current run has earned so far: if it is killed, the next start ends it

    void Validate();                                      // replaces selections that aren't unlocked, and clamps numbers
    void RemoveDuplicates();
    void MigrateIfNeeded();
    void Describe(Fields& f);
};
