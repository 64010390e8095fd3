#include "game/economy/UpgradeIdMigration.h"
#include "game/core/IgnoreCase.h"
#include "game/core/Note.h"
#include "game/economy/StoredAmounts.h"
#include <algorithm>
#include <map>

const std::string* UpgradeIdMigration::Find(const std::string& oldId) {
    static const std::map<std::string, std::string, IgnoreCase> ids = {
        {"extralives", "extra_lives"},
        {"extralife", "extra_lives"},
        {"petcoinexplosion", "pet_coin_explosion"},
        {"petcoincharge", "pet_coin_charge"},
        {"upgradeblueframgentchance", "upgrade_blue_fragment_chance"},
        {"upgraderedframgentchance", "upgrade_red_fragment_chance"},
        {"upgradeyellowframgentchance", "upgrade_yellow_fragment_chance"},
        {"upgradeblueframentchance", "upgrade_blue_fragment_chance"},
        {"upgraderedframentchance", "upgrade_red_fragment_chance"},
        {"upgradeyellowframentchance", "upgrade_yellow_fragment_chance"},
        {"fragmentbluecodeframent", "fragment_blue_code_fragment"},
        {"fragmentredcodeframent", "fragment_red_code_fragment"},
        {"fragmentyellowcodeframent", "fragment_yellow_code_fragment"},
        {"powerupspawn", "powerup_spawn"},
        {"supercoinspawn", "supercoin_spawn"},
        {"fragmentspawn", "fragment_spawn"},
        {"datacompression", "data_compression"},
        {"aicore", "ai_core"},
        {"petchargespeed", "pet_charge_speed"},
    };
    auto found = ids.find(Trim(oldId));
    return found == ids.end() ? nullptr : &found->second;
}

bool UpgradeIdMigration::NeedsMigration(const std::vector<UpgradeLevelEntry>& entries) {
    return std::ranges::any_of(entries, [](auto& entry) { return Find(entry.id); });
}

int UpgradeIdMigration::MigrateEntries(std::vector<UpgradeLevelEntry>& entries) {
    int renamed = 0;
    std::map<std::string, size_t, IgnoreCase> places;
    std::vector<UpgradeLevelEntry> merged;
    for (UpgradeLevelEntry& entry : entries) {
        if (entry.id.empty()) continue;
        if (auto* id = Find(entry.id)) {
            Note("", "[UpgradeIdMigration] Migrating '{0}' ? '{1}'", entry.id, *id);
            entry.id = *id;
            renamed++;
        }
        auto [place, isNew] = places.try_emplace(entry.id, merged.size());
        if (isNew) { merged.push_back(entry); continue; }
        int& level = merged[place->second].level;
        level = std::max(level, entry.level);
        Note("", "[UpgradeIdMigration] Merged duplicate '{0}' (kept level {1})", entry.id, level);
    }
    entries = std::move(merged);
    return renamed;
}
