#include "game/profile/PlayerData.h"
#include <algorithm>
#include <map>

void LevelStarEntry::Describe(Fields& f) { FIELDS(levelIndex, stars); }
void PetProgressEntry::Describe(Fields& f) { FIELDS(petId, xp, stage); }
void OwnedEggEntry::Describe(Fields& f) { FIELDS(eggId, progress); }
void HighScoreEntry::Describe(Fields& f) { FIELDS(mode, score); }
void ModeStatsEntry::Describe(Fields& f) {
    FIELDS(mode, totalRuns, totalWins, totalCoinsEarned, totalPlayTime, uniqueLevelsCompleted, bestDistance, totalDistance, bestCoinsInRun,
           maxChaosLevel, modifiersDiscovered);
}
void PlayerData::Describe(Fields& f) {                    // the stored order
    FIELDS(version, unlockedSkins, unlockedCharacterSkins, unlockedPetSkins, unlockedCharacters, selectedCharacter, selectedCharacterSkin, ownedPets,
           selectedPet, selectedPetSkin, selectedEggId, unlockedPets, unlockedLevels, selectedLevel, completedAchievements, completedTutorials,
           highScore, highScores, modeStats, gems, coins, currencies, placeables, upgradeLevels, collectedExploits, exploitInventory,
           exploitSlotCount, levelStars, petProgress, ownedEggs, unpaidRun);
}

float ModeStatsEntry::GetValue(AchievementStat stat) const {
    switch (stat) {
        case AchievementStat::TotalRuns: return float(totalRuns);
        case AchievementStat::TotalWins: return float(totalWins);
        case AchievementStat::TotalCoinsEarned: return float(totalCoinsEarned);
        case AchievementStat::TotalDistance: return totalDistance;
        case AchievementStat::BestDistance: return bestDistance;
        case AchievementStat::TotalPlayTime: return totalPlayTime;
        case AchievementStat::UniqueLevelsCompleted: return float(uniqueLevelsCompleted);
        case AchievementStat::BestCoinsInRun: return float(bestCoinsInRun);
        case AchievementStat::MaxChaosLevel: return float(maxChaosLevel);
        case AchievementStat::ModifiersDiscovered: return float(modifiersDiscovered);
    }
    return 0;
}

static constexpr int HighestPetStage = 99;                // higher than any pet will ever have

void PlayerData::Validate() {
    auto keepUnlocked = [](std::string& selected, const std::vector<std::string>& unlocked) {
        if (!selected.empty() && std::ranges::find(unlocked, selected) == unlocked.end()) selected = unlocked.empty() ? "" : unlocked.front();
    };
    keepUnlocked(selectedCharacter, unlockedCharacters);
    keepUnlocked(selectedPet, ownedPets);
    keepUnlocked(selectedCharacterSkin, unlockedCharacterSkins);
    keepUnlocked(selectedPetSkin, unlockedPetSkins);

    auto notNegative = [](auto& value) { if (value < 0) value = 0; };
    for (auto& e : upgradeLevels) notNegative(e.level);
    for (auto& e : currencies) notNegative(e.amount);
    for (auto& e : placeables) notNegative(e.amount);
    for (auto& e : highScores) notNegative(e.score);
    for (auto& e : levelStars) e.stars = std::clamp(e.stars, 0, 3);
    for (auto& e : petProgress) { notNegative(e.xp); e.stage = std::clamp(e.stage, 0, HighestPetStage); }
    for (auto& e : ownedEggs) notNegative(e.progress);
    if (unpaidRun) { notNegative(unpaidRun->distance); notNegative(unpaidRun->runTime); }
}

// ---- repeated entries ----

// One entry for each key, in the order in which the keys first appear. `replaces` says whether a later one takes the place.
template <class Entry, class Key, class Replaces> static void Fold(std::vector<Entry>& list, Key keyOf, Replaces replaces) {
    std::map<decltype(keyOf(list[0])), size_t> places;
    std::vector<Entry> folded;
    for (Entry& entry : list) {
        auto [place, isNew] = places.try_emplace(keyOf(entry), folded.size());
        if (isNew) folded.push_back(std::move(entry));
        else if (replaces(entry, folded[place->second])) folded[place->second] = std::move(entry);
    }
    list = std::move(folded);
}
template <class Value> static void KeepFirst(std::vector<Value>& list) {
    Fold(list, [](const Value& v) { return v; }, [](auto&, auto&) { return false; });
}
template <class Entry, class Replaces> static void FoldByName(std::vector<Entry>& list, std::string Entry::* name, bool anyCase, Replaces replaces) {
    std::erase_if(list, [&](const Entry& e) { return Trim(e.*name).empty(); });
    Fold(list, [&](const Entry& e) { return anyCase ? ToLower(e.*name) : e.*name; }, replaces);
}

void PlayerData::RemoveDuplicates() {
    for (auto* names : {&unlockedSkins, &unlockedCharacterSkins, &unlockedPetSkins, &unlockedCharacters, &unlockedPets, &completedAchievements,
                        &completedTutorials, &collectedExploits})
        KeepFirst(*names);
    KeepFirst(unlockedLevels);

    auto theLast = [](auto&, auto&) { return true; };
    FoldByName(upgradeLevels, &UpgradeLevelEntry::id, true, theLast);
    FoldByName(currencies, &CurrencyEntry::id, true, theLast);
    FoldByName(placeables, &PlaceableEntry::id, true, theLast);
    FoldByName(highScores, &HighScoreEntry::mode, false, [](auto& later, auto& kept) { return later.score > kept.score; });
    FoldByName(modeStats, &ModeStatsEntry::mode, false, theLast);
    Fold(levelStars, [](auto& e) { return e.levelIndex; }, [](auto& later, auto& kept) { return later.stars > kept.stars; });
    FoldByName(petProgress, &PetProgressEntry::petId, true, theLast);
    FoldByName(ownedEggs, &OwnedEggEntry::eggId, true, theLast);
}
