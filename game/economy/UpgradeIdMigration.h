// Upgrades were once stored under other ids, some of them misspelled.
#pragma once
#include <string>
#include <vector>

struct UpgradeLevelEntry;

struct UpgradeIdMigration {
    static bool NeedsMigration(const std::vector<UpgradeLevelEntry>& entries);
    static const std::string* Find(const std::string& oldId);   // returns the present id, or nullptr if the id is none of the old ones
    // Gives all entries their present ids; of two with the same id the higher level stays. Returns how many ids were old.
    static int MigrateEntries(std::vector<UpgradeLevelEntry>& entries);
};
