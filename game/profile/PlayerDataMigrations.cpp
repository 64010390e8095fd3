// How records of earlier versions become the present one, a version at a time.
#include "engine/base/format.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/profile/PlayerData.h"
#include <algorithm>
#include <iterator>
#include <set>

namespace {
bool Blank(const std::string& id) { return Trim(id).empty(); }

// Coins and gems become two currencies of many.
void From3To4(PlayerData& data) {
    auto move = [&](const char* id, int& amount) {
        bool known = std::ranges::any_of(data.currencies, [&](auto& e) { return EqualsIgnoreCase(e.id, id); });
        if (!known && amount > 0) data.currencies.push_back({id, amount});
        amount = 0;
    };
    move("coin", data.coins);
    move("gem", data.gems);
}

// Placeables were once counted as currencies.
void From5To6(PlayerData& data) {
    static const std::set<std::string> placeableIds = {"platform", "base_platform", "trampoline", "portal"};
    std::set<std::string> known;
    for (auto& e : data.placeables) known.insert(ToLower(e.id));
    std::erase_if(data.currencies, [&](const CurrencyEntry& e) {
        std::string id = ToLower(e.id);
        if (!placeableIds.contains(id) && !id.starts_with("platform_")) return false;
        if (e.amount > 0 && known.insert(id).second) {
            data.placeables.push_back({e.id, e.amount});
            Note(Tags::Player, "[Migration 5->6] Moved placeable '{0}' ({1}) from currencies to placeables", e.id, e.amount);
        }
        return true;
    });
}

// A high score for each mode.
void From6To7(PlayerData& data) {
    if (data.highScore <= 0) return;
    auto entry = std::ranges::find_if(data.highScores, [](auto& e) { return e.mode == "LevelRun" || e.mode == "Normal"; });
    if (entry == data.highScores.end()) entry = data.highScores.insert(entry, HighScoreEntry());
    entry->mode = "LevelRun";
    entry->score = std::max(entry->score, data.highScore);
}

// Exploits take slots.
void From9To10(PlayerData& data) {
    if (data.exploitInventory.empty()) std::ranges::remove_copy_if(data.collectedExploits, std::back_inserter(data.exploitInventory), Blank);
    data.exploitSlotCount = std::max(data.exploitSlotCount, 3);
}

// Pets gain experience.
void From10To11(PlayerData& data) {
    std::set<std::string> known;
    for (auto& e : data.petProgress) known.insert(ToLower(e.petId));
    for (auto& pet : data.unlockedPets) if (!Blank(pet) && !known.contains(ToLower(pet))) data.petProgress.push_back({pet});
}

void From12To13(PlayerData& data) {
    std::set<std::string> owned(data.ownedPets.begin(), data.ownedPets.end());
    for (auto& pet : data.unlockedPets) if (!Blank(pet) && owned.insert(pet).second) data.ownedPets.push_back(pet);
    data.unlockedPets.clear();
}

// The first one leads from version 1 to 2. Without a function, only keys were added, which read as empty.
void (*const Steps[])(PlayerData&) = {
    nullptr, nullptr, From3To4, nullptr, From5To6, From6To7, nullptr, nullptr, From9To10, From10To11, nullptr, From12To13};
static_assert(std::size(Steps) == PlayerData::CurrentVersion - 1);
}

void PlayerData::MigrateIfNeeded() {
    if (version >= CurrentVersion) return;                // a newer record must not be changed
    Note(Tags::Player, "[MigrationRunner] Starting migration from v{0} to v{1}", version, CurrentVersion);
    if (version < 1) {
        Logger::LogError(Format("[MigrationRunner] No migration for v{0}. Forcing version to {1} — DATA MAY BE INCOMPLETE.", version, CurrentVersion), Tags::Player);
        version = CurrentVersion;
    }
    while (version < CurrentVersion) {
        if (auto* step = Steps[version - 1]) step(*this);
        version++;
        Note(Tags::Player, "[MigrationRunner] OK: {0} -> {1}", version - 1, version);
    }
}
