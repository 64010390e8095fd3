// The player's profile: records of every version, and that nothing is lost between this device and the cloud.
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/GameContentCatalogSO.h"
#include "game/boot/Preloader.h"
#include "game/core/LocalGamesService.h"
#include "game/core/RunResult.h"
#include "game/core/IRun.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/economy/UpgradeManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/modifiers/ValueCalculationMode.h"
#include "game/profile/CharacterData.h"
#include "game/profile/CloudSaveManager.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/RunSessionManager.h"
#include "tests/damage.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <climits>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/wait.h>
#include <unistd.h>

namespace {
const char* const ProfileContent = R"(
test-content: GameContentCatalogSO {
    characterList: CharacterListSO { characters: [test-hero test-rogue] }
    petList: PetListSO { pets: [test-cat] }
    levelList: LevelListSO { levels: [test-level-1 test-level-2 test-level-3] }
    upgradeCatalog: UpgradeCatalogSO { items: [
        UpgradeDefinitionSO { upgradeId: Extra_Lives  maxLevel: 3  maxEffect: 0.6 }
        UpgradeDefinitionSO { upgradeId: ai_core  maxLevel: -1 } ] }
    exploitDatabase: ExploitDatabaseSO { exploits: [test-card-a test-card-b] }
}
test-hero: CharacterData { characterName: Hero  visualsResourcePath: test-hero-visuals }
test-hero-visuals: CharacterVisualsSO { skins: [test-plain test-gold] }
test-rogue: CharacterData { characterName: Rogue  price: 100  visualsResourcePath: test-rogue-visuals }
test-rogue-visuals: CharacterVisualsSO { skins: [test-dark] }
test-cat: PetData { petName: Cat  egg: test-egg  visualsResourcePath: test-cat-visuals }
test-cat-visuals: PetVisualsSO { skins: [test-fur] }
test-egg: EggDefinitionSO { eggId: egg-cat  targetPet: test-cat }
test-plain: SkinData { skinName: plain }
test-gold: SkinData { skinName: gold  price: 5 }
test-dark: SkinData { skinName: dark }
test-fur: SkinData { skinName: fur }
test-level-1: LevelInfoSO { }
test-level-2: LevelInfoSO { }
test-level-3: LevelInfoSO { price: 50 }
test-card-a: ExploitSO { id: a }
test-card-b: ExploitSO { id: b  rarity: Legendary }
)";

// A device with its preferences and a fake cloud. A restart destroys all objects on it.
struct Device {
    std::filesystem::path folder = "/dev/shm/bitsprint-profile-test-" + std::to_string(getpid());   // in memory: the disk has tests of its own
    LocalGamesService* games = nullptr;
    PlayerManager* profile = nullptr;
    UpgradeManager* upgrades = nullptr;
    int loaded = 0;

    Device() {
        if (!Assets::Find<GameContentCatalogSO>("test-content")) Assets::LoadText(ProfileContent, "content.txt");
        std::filesystem::remove_all(folder);
        SetDataFolder(folder.string());
        Forget();
    }
    ~Device() {
        World::Clear();
        Forget();
        Preferences::Flush();
        std::filesystem::remove_all(folder);
    }
    static void Forget() {
        for (auto* key : {ProfileStore::MainKey, ProfileStore::BackupKey, ProfileStore::PreMigrationKey, ProfileStore::UnreadableKey,
                          ProfileStore::UnreadableCloudKey, ProfileStore::PartlyReadKey, ProfileStore::NewerKey, ProfileStore::CloudHashesKey}) Preferences::Delete(key);
    }

    void Start(bool signedIn = false, ServiceMood mood = ServiceMood::Answers, float delay = 0) {
        World::Clear();
        loaded = 0;
        games = (new GameObject("games"))->AddComponent<LocalGamesService>();
        if (signedIn) { games->SignIn(true); Wait(0.1); }
        games->mood = mood;
        games->delay = delay;
        (new GameObject("cloud"))->AddComponent<CloudSaveManager>();
        profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
        upgrades = (new GameObject("upgrades"))->AddComponent<UpgradeManager>();
        profile->InitContent(Assets::Find<GameContentCatalogSO>("test-content"));
        upgrades->InitializeFromCatalog(Assets::Find<GameContentCatalogSO>("test-content"));
        profile->LoadPlayerData([this] { loaded++; });
    }
    void EarnInCloud() {                                  // ten coins, which reach it
        Start(true);
        Wait(0.1);
        Earn(10);
        Wait(1);
    }
    void Earn(int coins) { profile->Currency().AddCoins(coins); }
    int Coins() const { return profile->Currency().Coins(); }
    static void Store(const std::string& json) { Preferences::SetString(ProfileStore::MainKey, ProfileStore::Encode(json)); }
    static std::string Stored(const char* key) { return ProfileStore::Decode(Preferences::GetString(key)); }
    std::string Cloud() const { return ReadTextFile("cloud.player_save").value_or(""); }
    static std::string Record(int coins) { return R"({"version":13,"currencies":[{"id":"coin","amount":)" + std::to_string(coins) + "}]}"; }
};
}

// Every name that is stored. What stood under a name that changes would be lost to all players.
static const char* const WholeRecord = R"({"version":13,"unlockedSkins":["a"],"unlockedCharacterSkins":["b"],"unlockedPetSkins":["c"],"unlockedCharacters":["d"],)"
    R"("selectedCharacter":"d","selectedCharacterSkin":"b","ownedPets":["e"],"selectedPet":"e","selectedPetSkin":"c","selectedEggId":"f","unlockedPets":["g"],)"
    R"("unlockedLevels":[0,4],"selectedLevel":4,"completedAchievements":["h"],"completedTutorials":["i"],"highScore":1,"highScores":[{"mode":"j","score":2}],)"
    R"("modeStats":[{"mode":"j","totalRuns":1,"totalWins":2,"totalCoinsEarned":3,"totalPlayTime":4.5,"uniqueLevelsCompleted":5,"bestDistance":6.5,"totalDistance":7.5,)"
    R"("bestCoinsInRun":8,"maxChaosLevel":9,"modifiersDiscovered":10}],"gems":1,"coins":2,"currencies":[{"id":"coin","amount":2}],"placeables":[{"id":"k","amount":3}],)"
    R"("upgradeLevels":[{"id":"l","level":1}],"collectedExploits":["m"],"exploitInventory":["n"],"exploitSlotCount":4,"levelStars":[{"levelIndex":4,"stars":2}],)"
    R"("petProgress":[{"petId":"e","xp":5,"stage":1}],"ownedEggs":[{"eggId":"f","progress":6.5}],"unpaidRun":{"coins":1,"gems":2,"baseCoins":3,"mode":1,)"
    R"("reports":true,"distance":4.5,"runTime":5.5,"levelsCompleted":6,"modifierImpact":7,"modifiersUsed":8}})";

TEST("a record of any earlier version keeps what the player had") {
    LogCatcher log("No migration for v0");
    struct Case { const char *before, *has; } cases[] = {
        {R"({"version":3,"coins":150,"gems":0})", R"("currencies":[{"id":"coin","amount":150}])"},
        {R"({"version":3,"coins":100,"currencies":[{"id":"COIN","amount":5}]})", R"("coins":0,"currencies":[{"id":"COIN","amount":5}])"},
        {R"({"version":5,"currencies":[{"id":"coin","amount":10},{"id":"Trampoline","amount":2},{"id":"platform_long"}]})",
         R"("currencies":[{"id":"coin","amount":10}],"placeables":[{"id":"Trampoline","amount":2}])"},
        {R"({"version":6,"highScore":500,"highScores":[{"mode":"Normal","score":300}]})", R"("highScores":[{"mode":"LevelRun","score":500}])"},
        {R"({"version":6,"highScore":0,"highScores":[{"mode":"Normal","score":300}]})", R"("highScores":[{"mode":"Normal","score":300}])"},
        {R"({"version":9,"collectedExploits":["a","","b"],"exploitSlotCount":0})", R"("exploitInventory":["a","b"],"exploitSlotCount":3)"},
        {R"({"version":10,"unlockedPets":["cat"]})", R"("petProgress":[{"petId":"cat","xp":0,"stage":0}])"},
        {R"({"version":12,"unlockedPets":["cat","dog"],"ownedPets":["dog"]})", R"("ownedPets":["dog","cat"])"},
        {R"({"unlockedLevels":[4]})", R"("unlockedLevels":[4])"},
        {WholeRecord, WholeRecord},
    };
    for (auto& c : cases) {
        PlayerData data;
        CHECK(FromJson(data, c.before));
        data.MigrateIfNeeded();
        data.RemoveDuplicates();
        CHECK_EQUAL(data.version, PlayerData::CurrentVersion);
        if (std::string after = ToJson(data); after.find(c.has) == std::string::npos) CHECK_EQUAL(after, c.has);
    }
    for (int version = 1; version <= PlayerData::CurrentVersion; version++) {
        Device d;
        Device::Store(R"({"version":)" + std::to_string(version) + R"(,"coins":70,"unlockedCharacters":["Rogue"],"selectedCharacter":"Rogue"})");
        d.Start();
        CHECK_EQUAL(d.loaded, 1);
        CHECK_EQUAL(d.Coins(), 70);
        CHECK_EQUAL(d.profile->SelectedCharacter(), "Rogue");
        CHECK(d.profile->IsCharacterUnlocked("Hero"));    // who has become free since then
        CHECK_EQUAL(Preferences::Has(ProfileStore::PreMigrationKey), version < PlayerData::CurrentVersion);
    }
}

TEST("a record is corrected: selected but locked items, values out of range, duplicates") {
    PlayerData data;
    data.unlockedCharacters = {"Hero", "Rogue", "Hero"};
    data.selectedCharacter = "Ghost";
    data.selectedPet = "Cat";
    data.levelStars = {{2, 1}, {2, 5}, {2, -1}};
    data.currencies = {{"coin", 5}, {"gem", -1}, {" ", 3}, {"COIN", 9}};
    data.highScores = {{"LevelRun", 100}, {"LevelRun", 300}, {"LevelRun", 200}};
    data.petProgress = {{"Cat", -1, INT_MAX}};
    data.Validate();
    data.RemoveDuplicates();
    CHECK(data.petProgress[0].xp == 0 && data.petProgress[0].stage < 100);   // so that the next stage is always a valid number
    CHECK_EQUAL(data.selectedCharacter, "Hero");
    CHECK(data.selectedPet.empty());
    CHECK(data.unlockedCharacters.size() == 2);
    CHECK(data.levelStars.size() == 1 && data.levelStars[0].stars == 3);
    CHECK(data.currencies.size() == 2 && data.currencies[0].id == "COIN" && data.currencies[0].amount == 9 && data.currencies[1].amount == 0);
    CHECK(data.highScores.size() == 1 && data.highScores[0].score == 300);
}

TEST("an unreadable profile is set aside, and the backup is used") {
    LogCatcher log("No migration for v0");
    struct Case { const char *name, *main, *backup; int coins; const char* aside; } cases[] = {
        {"nothing", nullptr, nullptr, 0, nullptr},
        {"nothing but a backup", nullptr, "good", 0, nullptr},
        {"plain text", "{\"coins\":4}", nullptr, 4, nullptr},
        {"damaged", "{\"coins\":", "good", 30, ProfileStore::UnreadableKey},
        {"damaged both", "{\"coins\":", "[", 0, ProfileStore::UnreadableKey},
        {"newer", "{\"version\":99,\"coins\":8,\"wings\":2}", nullptr, 8, ProfileStore::NewerKey},
    };
    for (auto& c : cases) {
        Device d;
        if (c.main) Preferences::SetString(ProfileStore::MainKey, c.main);
        std::string backup = c.backup ? c.backup : "";
        if (backup == "good") backup = ProfileStore::Encode(Device::Record(30));
        if (c.backup) Preferences::SetString(ProfileStore::BackupKey, backup);
        d.Start();
        if (d.Coins() != c.coins || d.loaded != 1) FAIL(c.name);
        d.Earn(1);
        Wait(1);
        if (c.aside) CHECK_EQUAL(Device::Stored(c.aside), c.main);
        if (c.backup && c.aside) CHECK_EQUAL(Preferences::GetString(ProfileStore::BackupKey), backup);   // never the damaged one
        d.Start();
        CHECK_EQUAL(d.Coins(), c.coins + 1);
    }
}

TEST("changes are saved together after a short delay, and at once when the game goes to the background") {
    Device d;
    d.Start();
    for (int i = 0; i < 100; i++) d.Earn(1);
    CHECK(!Preferences::Has(ProfileStore::MainKey));
    Wait(0.6);
    CHECK(Preferences::Has(ProfileStore::MainKey) && !Preferences::Has(ProfileStore::BackupKey));
    std::string first = Preferences::GetString(ProfileStore::MainKey);
    d.Earn(1);
    PutGameAside(true);
    CHECK_EQUAL(Preferences::GetString(ProfileStore::BackupKey), first);
    PutGameAside(false);
    d.Start();
    CHECK_EQUAL(d.Coins(), 101);
}

NATIVE_TEST("a game that is killed only loses changes of the last two seconds") {
    Device d;
    d.Start();
    Preferences::Flush();                                 // nothing is being written when the process is copied
    SeededRandom dice(3);
    for (int round = 0; round < 10; round++) {
        int ends[2], earned = 0;
        CHECK(pipe(ends) == 0);
        pid_t game = fork();
        if (game == 0) {                                  // earns a coin per frame; each write takes less than a frame
            for (;;) {
                d.Earn(1);
                int coins = d.Coins();
                if (write(ends[1], &coins, sizeof coins) != sizeof coins) _exit(1);
                RunFrame(Frame, false);
                FinishWriting();
            }
        }
        close(ends[1]);
        while (earned < 128 + dice.Next(60) && read(ends[0], &earned, sizeof earned) == sizeof earned) {}
        kill(game, SIGKILL);
        while (read(ends[0], &earned, sizeof earned) == sizeof earned) {}
        close(ends[0]);
        waitpid(game, nullptr, 0);

        // It may have been killed while the new file replaced the old one.
        const std::string key = "\"PlayerData\": \"", path = d.folder / "preferences.json";
        const std::string file = ReadWholeFile(std::filesystem::exists(path) ? path : path + ".previous").value_or("");
        size_t start = file.find(key) + key.size();
        PlayerData saved;
        CHECK(FromJson(saved, ProfileStore::Decode(file.substr(start, file.find('"', start) - start))));
        CHECK(saved.coins >= earned - 2 / Frame);
    }
}

TEST("the cloud: the newest profile is loaded, and the boot goes on whatever the service does") {
    LogCatcher log("Google Play");
    using enum ServiceMood;
    struct Case { const char* name; ServiceMood mood; float delay, limit; const char *here, *cloud; bool isOurs; int coins; bool writesCloud; } cases[] = {
        {"none there yet", Answers, 0, 1, "5", nullptr, false, 5, true},
        {"played on elsewhere", Answers, 1, 2, "5", "9", false, 9, true},
        {"played on here", Answers, 1, 2, "5", "3", true, 5, true},
        {"a new device", Answers, 0, 1, nullptr, "9", false, 9, true},
        {"damaged there", Answers, 0, 1, "5", "{", false, 5, true},
        {"damaged here", Answers, 0, 1, "{", "3", true, 3, true},
        {"fails", Fails, 0, 1, "5", "9", false, 5, false},
        {"fails, but known", Fails, 0, 1, "5", "3", true, 5, true},
        {"silent", Silent, 0, 9, "5", "9", false, 5, false},
        {"too slow", Answers, 12, 9, "5", "9", false, 5, false},
        {"too slow, but known", Answers, 12, 9, "5", "3", true, 5, true},
    };
    for (auto& c : cases) {
        Device d;
        auto record = [](const char* coins) { return coins[0] == '{' ? std::string(coins) : Device::Record(std::atoi(coins)); };
        if (c.isOurs) {                                   // as this device once sent it
            WriteTextFile("cloud.player_save", record(c.cloud));
            d.Start(true);
            Wait(0.2);
        }
        if (c.cloud) WriteTextFile("cloud.player_save", record(c.cloud));
        if (c.here) Device::Store(record(c.here)); else Preferences::Delete(ProfileStore::MainKey);

        d.Start(true, c.mood, c.delay);
        if (c.limit > 1) d.Earn(1000);                    // before the profile is there: gone with its arrival
        Wait(c.limit);
        if (d.loaded != 1 || d.Coins() != c.coins) FAIL(std::string(c.name) + ": " + std::to_string(d.Coins()) + " coins");
        CHECK(Device::Stored(ProfileStore::MainKey).find("\"amount\":" + std::to_string(c.coins)) != std::string::npos);   // the game may be killed now
        Wait(8);                                          // a late answer
        CHECK(d.Cloud().find("\"amount\":1000") == std::string::npos);
        d.games->mood = Answers;
        d.games->delay = 0;
        d.Earn(100);
        Wait(2);
        bool wrote = d.Cloud().find("\"amount\":" + std::to_string(c.coins + 100)) != std::string::npos;
        if (d.loaded != 1 || wrote != c.writesCloud) FAIL(std::string(c.name) + ": " + d.Cloud());
        d.Start();
        CHECK_EQUAL(d.Coins(), c.coins + 100);            // here in every case
    }
}

TEST("a cloud that failed at the start gets the profile later, however slow it is then") {
    LogCatcher log("Google Play");
    Device d;
    d.Start(true, ServiceMood::Fails);
    Wait(1);
    d.games->mood = ServiceMood::Answers;
    d.games->delay = ProfileStore::CloudLimit + 1;
    d.Earn(10);
    Wait(3 * d.games->delay);
    CHECK(d.Cloud().find("\"amount\":10") != std::string::npos);
}

TEST("a cloud whose first answer is late gets the profile, though it doesn't answer a second question") {
    Device d;
    d.Start(true);
    Wait(0.1);
    d.Earn(10);
    Wait(3);
    d.Start(true, ServiceMood::Answers, ProfileStore::CloudLimit + 6);
    Wait(ProfileStore::CloudLimit + 0.1);
    d.games->mood = ServiceMood::Silent;
    d.Earn(5);
    Wait(3);                                              // the save has asked
    d.games->mood = ServiceMood::Answers;
    d.games->delay = 0;
    Wait(ProfileStore::CloudLimit);
    CHECK(d.Cloud().find("\"amount\":15") != std::string::npos);
}

TEST("when all copies here are damaged while the cloud can't be read, its copy comes back later") {
    LogCatcher log("Google Play");
    Device d;
    d.EarnInCloud();
    for (const char* key : {ProfileStore::MainKey, ProfileStore::BackupKey}) Preferences::SetString(key, "damaged");
    d.Start(true, ServiceMood::Fails);
    Wait(1);
    d.games->mood = ServiceMood::Answers;
    d.Earn(1);
    Wait(2);
    d.Start(true);
    Wait(1);
    CHECK_EQUAL(d.Coins(), 10);
}

TEST("a phone on which less was played doesn't take the place of one on which more was") {
    Device d;
    std::string old = Device::Record(700);
    old.insert(1, R"("modeStats":[{"mode":"Endless","totalRuns":9}],)");
    Device::Store(old);
    for (int coins : {5, 6}) {                            // a new phone was signed in first, and its game was still open later
        WriteTextFile("cloud.player_save", Device::Record(coins));
        d.Start(true);
        Wait(1);
        CHECK_EQUAL(d.Coins(), 700);
        CHECK(d.Cloud().find("\"amount\":700") != std::string::npos);
    }
    WriteTextFile("cloud.player_save", R"({"version":5,"coins":9000})");   // from a time before runs were counted
    d.Start(true);
    Wait(1);
    CHECK_EQUAL(d.Coins(), 9000);
}

TEST("a profile from before the first sign-in reaches the cloud without a change, so that another device gets it") {
    for (float delay : {0.f, ProfileStore::CloudLimit + 2}) {   // of the cloud's answer
        Device d;
        Device::Store(Device::Record(5));
        d.Start(true, ServiceMood::Answers, delay);
        Wait(3 * delay + 1);
        CHECK(d.Cloud().find("\"amount\":5") != std::string::npos);
    }
}

TEST("changes that didn't reach the cloud are there at the next start, although the cloud has an older copy") {
    LogCatcher log("Google Play");
    Device d;
    d.EarnInCloud();
    CHECK(d.Cloud().find("\"amount\":10") != std::string::npos);
    struct Case { const char* name; ServiceMood mood; float delay; } cases[] = {{"fails", ServiceMood::Fails, 0}, {"silent", ServiceMood::Silent, 0}, {"late", ServiceMood::Answers, 15}};
    int coins = 10;
    for (auto& c : cases) {
        d.games->mood = c.mood;
        d.games->delay = c.delay;
        for (int i = 0; i < 3; i++) { d.Earn(1); coins++; Wait(3); }   // the last ones while the first is under way
        Wait(20);
        d.Earn(1);
        coins++;
        PutGameAside(true);
        PutGameAside(false);
        d.Start(true);
        Wait(2);
        if (d.Coins() != coins) FAIL(std::string(c.name) + ": " + std::to_string(d.Coins()) + " coins");
        CHECK(d.Cloud().find("\"amount\":" + std::to_string(coins)) != std::string::npos);
    }
}

TEST("however many uploads fail, no old copy in the cloud replaces the profile, and the newest one gets there in the end") {
    LogCatcher log("Google Play");
    for (bool restarts : {false, true}) {
        Device d;
        d.EarnInCloud();
        d.games->delay = ProfileStore::CloudLimit + 1;    // it arrives, but the answer is too late
        d.Earn(1);
        Wait(10);
        CHECK(d.Cloud().find("\"amount\":11") != std::string::npos);
        d.games->delay = 0;
        d.games->mood = ServiceMood::Fails;
        for (int i = 0; i < 100; i++) { d.Earn(1); Wait(1); }
        d.games->mood = ServiceMood::Answers;
        if (restarts) d.Start(true); else d.Earn(1);
        Wait(2);
        CHECK_EQUAL(d.Coins(), restarts ? 111 : 112);
        CHECK(d.Cloud().find("\"amount\":" + std::to_string(d.Coins())) != std::string::npos);
    }
}

TEST("an old copy that the cloud tells about doesn't replace the backup") {
    LogCatcher log("Google Play");
    for (bool isLate : {false, true}) {
        Device d;
        d.EarnInCloud();
        d.games->mood = ServiceMood::Fails;
        for (int i = 0; i < 31; i++) { d.Earn(1); Wait(1); }
        if (isLate) d.Start(true, ServiceMood::Answers, ProfileStore::CloudLimit + 1);
        else d.games->mood = ServiceMood::Answers, d.games->delay = 0.3f, d.Earn(1);   // it is asked, and then refuses
        Wait(isLate ? 9.5f : 0.65f);
        d.games->mood = ServiceMood::Fails;
        d.games->delay = 0;
        Wait(2);
        Preferences::SetString(ProfileStore::MainKey, "damaged");
        d.Start(true);
        Wait(0.5);
        CHECK_EQUAL(d.Coins(), isLate ? 41 : 42);
    }
}

TEST("if the file of a killed run is damaged, the one before counts") {
    const struct { const char* begin; bool restIsWhole; } cases[] = {{"", false}, {"{", false}, {"0123456789abcdef", false}, {"0123456789abcdefeyJ", false}, {"????", true}};
    for (auto& damaged : cases) {
        LogCatcher log;
        Device d;
        d.Start();
        d.Earn(10);
        Wait(3);
        for (int coins : {3, 5}) {
            d.profile->SecureRun({.end = RunEnd::Quit, .mode = GameMode::Endless, .coins = coins});
            FlushStorage();
        }
        const std::string rest = damaged.restIsWhole ? ReadTextFile(ProfileStore::RunFile)->substr(4) : "";
        std::ofstream(DataFolder() + "/" + ProfileStore::RunFile) << damaged.begin + rest;
        d.Start();
        CHECK_EQUAL(d.Coins(), 13);
    }
}

TEST("on a full disk, a run that was saved before stays") {
    LogCatcher log("could not be saved");
    Device d;
    d.Start();
    d.Earn(10);
    Wait(1);
    auto file = [] { return ReadWholeFile(DataFolder() + "/" + ProfileStore::RunFile).value_or(""); };
    auto write = [] { Wait(0.1); FinishWriting(); };
    auto secure = [&](int coins) { d.profile->SecureRun({.end = RunEnd::Quit, .mode = GameMode::Endless, .coins = coins}); write(); };
    write();
    secure(5);
    const std::string saved = file();
    static const auto usual = TextStore::replace;
    TextStore::replace = [](const std::string& path, const std::string& text) { return path.ends_with("preferences.json") ? "no room" : usual(path, text); };
    d.Earn(1);
    Wait(1);
    write();
    secure(7);
    CHECK(!saved.empty() && file() == saved);
    TextStore::replace = usual;
    Wait(6);
    write();
    secure(9);
    CHECK(file() != saved);
}

TEST("when the copy here is damaged, the newest of the backup and the cloud counts") {
    LogCatcher log("Google Play");
    Device d;
    d.EarnInCloud();
    d.games->mood = ServiceMood::Fails;
    for (int i = 0; i < 2; i++) { d.Earn(10); Wait(1); }
    Preferences::SetString(ProfileStore::MainKey, "damaged");
    d.Start(true);
    Wait(0.2);
    CHECK_EQUAL(d.Coins(), 20);
}

TEST("a deleted profile is gone, here and in the cloud") {
    Device d;
    d.EarnInCloud();
    d.profile->DeletePlayerSave(true, true);
    CHECK_EQUAL(d.Coins(), 0);
    Wait(0.2);
    d.Start(true);
    Wait(0.2);
    CHECK_EQUAL(d.loaded, 1);
    CHECK_EQUAL(d.Coins(), 0);
    CHECK(d.profile->IsLevelUnlocked(0));
}

TEST("a copy of a partly unreadable profile is kept, once") {
    const std::pair<const char*, bool> cases[] = {
        {R"("currencies":"x")", true}, {R"("currencies":[{"id":"coin","amount":1000000000000}])", true}, {R"("levelStars":[{"stars":"three"}])", true},
        {R"("currencies":[{"id":"coin","amount":5}])", false}, {R"("selectedPet":null,"levelStars":null)", false}, {R"("ofALaterVersion":[1,2])", false}};
    Device d;
    for (auto& [fields, isKept] : cases) {
        Device::Forget();
        const std::string record = std::string("{\"version\":13,") + fields + "}";
        Device::Store(record);
        d.Start();
        d.Earn(1);
        Wait(1);
        CHECK_EQUAL(Device::Stored(ProfileStore::PartlyReadKey), isKept ? record : "");
    }
}

TEST("no content of a stored profile harms the game") {
    LogCatcher log("No migration for v0");
    SeededRandom dice(7);
    Device d;
    d.Start();
    d.Earn(12);
    d.profile->Placeables().Add("portal", 3);
    d.profile->SetLevelStars(1, 2);
    const std::string whole = d.profile->SaveToJson();
    for (int round = 0; round < 2000; round++) {
        std::string text = Damaged(whole, dice);
        Device::Forget();
        if (round % 3) Device::Store(text); else Preferences::SetString(ProfileStore::MainKey, text);
        d.loaded = 0;
        d.profile->LoadPlayerData([&] { d.loaded++; });
        CHECK_EQUAL(d.loaded, 1);
        PlayerData again;
        CHECK(FromJson(again, d.profile->SaveToJson()));
        CHECK_EQUAL(again.version, PlayerData::CurrentVersion);
        CHECK(!again.selectedCharacter.empty());
    }
}

TEST("no profile from the cloud harms the game, and an unreadable one doesn't replace the local one") {
    SeededRandom dice(11);
    Device d;
    d.Start(true);
    d.Earn(7);
    const std::string whole = d.profile->SaveToJson();
    for (int round = 0; round < 100; round++) {
        Device::Forget();
        Device::Store(Device::Record(5));
        const std::string copy = Damaged(whole, dice);
        WriteTextFile("cloud.player_save", copy);
        d.Start(true);
        Wait(0.2);
        PlayerData read;
        CHECK_EQUAL(d.loaded, 1);
        if (!copy.empty() && !FromJson(read, copy)) CHECK(d.Coins() == 5 && Device::Stored(ProfileStore::UnreadableCloudKey) == copy);
    }
}

// ---- what the profile is about ----

TEST("a chosen character and its skin are worn again after a restart") {
    Device d;
    d.Start();
    auto* rogue = Assets::Find<CharacterData>("test-rogue").operator->();
    auto* gold = Assets::Find<SkinData>("test-gold").operator->();
    auto* fur = Assets::Find<SkinData>("test-fur").operator->();
    CHECK_EQUAL(d.profile->SelectedCharacter(), "Hero");  // there is always a selected character
    CHECK_EQUAL(d.profile->SelectedCharacterSkin()->SkinName(), "plain");
    CHECK(!d.profile->Select(gold) && !d.profile->Select(rogue));   // locked
    CHECK(d.profile->Unlock(gold));
    CHECK(!d.profile->Unlock(gold));
    CHECK(d.profile->Select(gold));
    CHECK(d.profile->UnlockPet("CAT"));
    CHECK(d.profile->SelectPet("cat"));
    CHECK(!d.profile->HasActiveEgg());
    CHECK(d.profile->Unlock(fur) && d.profile->Select(fur));
    Wait(1);
    d.Start();
    CHECK_EQUAL(d.profile->SelectedCharacterSkin(), gold);
    CHECK_EQUAL(d.profile->SelectedPetSkin(), fur);
    CHECK(d.profile->UnlockedSkins().size() == 2);
    CHECK(d.profile->UnlockAndSave(rogue) && d.profile->Select(rogue));
    auto* dark = d.profile->SelectedCharacterSkin();
    CHECK_EQUAL(dark->SkinName(), "dark");                // the chosen skin belongs to another character
    CHECK(d.profile->Select(dark));   // as last chosen for him
    CHECK(d.profile->SelectCharacter("hero"));
    CHECK_EQUAL(d.profile->SelectedCharacterSkin(), gold);
    CHECK(d.profile->SelectEgg("egg-cat") && d.profile->SelectedPet().empty());
}

TEST("a pet or an egg that the game no longer has makes room for one that the player owns") {
    struct { const char *stored, *pet, *egg; } cases[] = {
        {R"("ownedPets":["Dodo","Cat"],"selectedPet":"Dodo")", "Cat", ""}, {R"("ownedPets":["Dodo"],"selectedPet":"Dodo")", "", "egg-cat"},
        {R"("ownedPets":["Dodo","Cat"],"selectedEggId":"egg-dodo")", "Cat", ""}, {R"("ownedPets":["Cat"],"selectedEggId":"egg-cat")", "", "egg-cat"}};
    Device d;
    for (auto& c : cases) {
        Device::Store(std::string("{\"version\":13,") + c.stored + "}");
        d.Start();
        CHECK_EQUAL(d.profile->SelectedPet(), c.pet);
        CHECK_EQUAL(d.profile->SelectedEggId(), c.egg);
    }
}

TEST("a purchase takes the money and gives the goods together, and both are saved if the game is killed") {
    Device d;
    d.Start();
    Wait(1);
    d.profile->Currency().SetCoins(100);
    auto buy = [&](int price, bool given) { return d.profile->Trade({.price = price}, [&] { return given && d.profile->UnlockCharacter("Rogue"); }); };
    CHECK(buy(101, true) == TradeResult::TooExpensive && buy(60, false) == TradeResult::NothingGiven);
    CHECK(d.profile->Currency().Coins() == 100 && !d.profile->IsCharacterUnlocked("Rogue"));
    CHECK(buy(60, true) == TradeResult::Done && buy(40, true) == TradeResult::NothingGiven);   // he has it already
    d.Start();                                            // at once: the delayed save never came
    CHECK(d.profile->Currency().Coins() == 40 && d.profile->IsCharacterUnlocked("Rogue"));
}

TEST("a chosen egg grows with each distance run until it can hatch") {
    UseGameAssets();                                      // they say how far each kind is carried
    Device d;
    d.Start();
    CHECK(d.profile->SelectEgg("egg-cat"));
    for (float progress : {200.f, 300.f, 300.f}) {
        IRun::OnResult({.end = RunEnd::LevelComplete, .runIsOver = false, .distance = 200});
        CHECK_EQUAL(d.profile->GetDataSnapshot().ownedEggs.front().progress, progress);
    }
}

TEST("levels: free ones, the loop through the unlocked, and stars that only rise") {
    Device d;
    d.Start();
    PlayerManager& p = *d.profile;
    CHECK_EQUAL(p.UnlockedLevels(), std::vector<int>({0, 1}));
    CHECK(p.UnlockNextLevel());
    CHECK(!p.UnlockNextLevel());
    p.UnlockLevels({5, 5, -1});
    struct Case { int from, next, previous; } cases[] = {{0, 1, 5}, {2, 5, 1}, {5, 0, 2}, {3, 0, 5}};
    for (auto& c : cases) CHECK(p.GetNextLevelInLoop(c.from) == c.next && p.GetPreviousLevelInLoop(c.from) == c.previous);
    CHECK_EQUAL(p.GetReachedLevel(), 0);
    CHECK(p.SetLevelStars(1, 1) && p.GetReachedLevel() == 2);
    CHECK(p.SetLevelStars(2, 3));
    CHECK(!p.SetLevelStars(2, 2));
    CHECK(!p.SetLevelStars(0, 0));
    CHECK_EQUAL(p.GetReachedLevel(), 2);
    CHECK(p.GetTotalStars() == 4 && p.GetCompletedLevelCount() == 2);
    p.SetSelectedLevelUI(4);                              // locked: fine while looking, and then the last level before it
    p.FlushSelectionIfDirty();
    Wait(1);
    d.Start();
    CHECK_EQUAL(d.profile->SelectedLevel(), 2);
    CHECK_EQUAL(d.profile->GetLevelStars(2), 3);
    CHECK(d.profile->IsLevelUnlocked(5));
    d.profile->SetDedicatedLevel(0);                      // another mode was played before the player looks at the levels
    d.profile->SetSelectedLevelUI(1);
    CHECK_EQUAL(d.profile->SelectedLevel(), 1);
    d.profile->SetSelectedLevel(1);                       // and takes the one that he looks at
    Wait(1);
    d.Start();
    CHECK_EQUAL(d.profile->SelectedLevel(), 1);
}

TEST("a run is counted once, in its mode") {
    Device d;
    d.Start();
    IRun::OnResult({.end = RunEnd::LevelComplete, .runIsOver = false, .coins = 5});
    IRun::OnResult({.end = RunEnd::Quit, .coins = 20, .runTime = 30, .levelsCompleted = 1});
    IRun::OnResult({.end = RunEnd::GameOver, .coins = 2147483647});
    IRun::OnResult({.end = RunEnd::Quit, .mode = GameMode::Endless, .distance = 90, .coins = 7, .levelsCompleted = 1});
    IRun::OnResult({.end = RunEnd::GameOver, .reports = false});
    auto* levels = d.profile->GetModeStats(GameMode::LevelRun);
    auto* endless = d.profile->GetModeStats(GameMode::Endless);
    CHECK(levels && levels->totalRuns == 2 && levels->totalWins == 1 && levels->totalCoinsEarned == 2147483647 && levels->totalPlayTime == 30);
    CHECK(endless && endless->totalWins == 0 && endless->bestDistance == 90 && endless->GetValue(AchievementStat::BestCoinsInRun) == 7);
    CHECK(!d.profile->GetModeStats(GameMode::Modifiers));
}

TEST("a run that was killed counts at the next start, once, and not if it went on and ended") {
    UseGameAssets();                                      // they say how far an egg is carried
    enum { Killed, SavedAndKilled, GoesOn };
    for (auto what : {Killed, SavedAndKilled, GoesOn}) {
        Device d;
        d.Start(true);
        Wait(0.1);
        CHECK(d.profile->SelectEgg("egg-cat"));
        if (what != Killed) d.profile->SavePlayerData();  // otherwise it is a new player's first run, and no profile is stored yet
        Wait(1);
        const std::string cloud = d.Cloud();
        for (int coins : {3, 5}) {
            d.profile->SecureRun({.end = RunEnd::Quit, .mode = GameMode::Endless, .distance = 18.f * float(coins), .gems = 1, .coins = coins, .runTime = 4.f * float(coins)});
            Wait(1);
        }
        CHECK_EQUAL(d.Cloud(), cloud);                    // that would be too much to send during a run
        const bool goesOn = what == GoesOn;
        if (what == SavedAndKilled) d.profile->SavePlayerDataImmediateLocal();
        if (goesOn) IRun::OnResult({.mode = GameMode::Endless, .distance = 200, .gems = 2, .coins = 7, .runTime = 30});
        Wait(0.1);
        d.Start();                                        // and killed again, before it could save what it has paid
        for (int starts = 0; starts < 2; starts++) {
            d.Start();
            Wait(0.1);
            auto& stats = *d.profile->GetModeStats(GameMode::Endless);
            const float metres = goesOn ? 200 : 90;
            CHECK(d.Coins() == (goesOn ? 7 : 5) && d.profile->Currency().Gems() == (goesOn ? 2 : 1));
            CHECK_EQUAL(stats.totalRuns, 1);
            CHECK(stats.totalPlayTime == (goesOn ? 30 : 20));
            CHECK_EQUAL(stats.bestDistance, metres);
            CHECK_EQUAL(stats.totalDistance, metres);
            CHECK_EQUAL(d.profile->GetDataSnapshot().ownedEggs.front().progress, metres);
        }
    }
    Device d;
    Device::Store(R"({"version":13,"unpaidRun":{"coins":5,"gems":1}})");   // as older versions saved it
    d.Start();
    CHECK(d.Coins() == 5 && d.profile->GetTotalRunsAllModes() == 0);
}

TEST("exploit cards: slots, letter case, unknown cards, and none is lost when there are fewer slots") {
    Device d;
    Device::Store(R"({"version":13,"exploitInventory":["a","x"," ","B","a","a","b"],"exploitSlotCount":9})");
    d.Start();
    ExploitManager& cards = d.profile->Exploits();
    CHECK(cards.InventoryCount() == 6);
    CHECK(cards.SlotCount() == 5);
    CHECK(cards.IsInventoryFull());
    CHECK(!cards.AddToInventory("a"));
    CHECK_EQUAL(cards.GetInventoryExploits().size(), 5u);
    CHECK(cards.ConsumeExploit("A") && cards.CountInInventory("a") == 2);
    CHECK(cards.DiscardExploit("b") == 300 && d.Coins() == 300);
    CHECK(cards.DiscardExploit("x") == 0 && !cards.HasExploitInInventory("x"));
    CHECK(!cards.RemoveAt(9));
    CHECK(cards.RemoveAt(0));
    CHECK(cards.AddToInventory("b"));
    Wait(1);
    d.Start();
    CHECK(d.profile->Exploits().GetInventoryIds() == std::vector<std::string>({"a", "b", "b"}));
}

TEST("after a reset, as in a new game, the free egg is chosen") {
    Device d;
    for (bool reset : {false, true}) {
        d.Start();
        if (reset) d.profile->ResetPlayerData();
        CHECK_EQUAL(d.profile->SelectedEggId(), "egg-cat");
        CHECK(d.profile->HasActiveEgg());
    }
}

TEST("placeables are counted in any letter case, and used one by one") {
    PlaceableInventory items;
    std::string told;
    auto changed = items.OnPlaceableChanged.Listen([&](const std::string& id, int count, int change) { told += id + "=" + std::to_string(count) + "(" + std::to_string(change) + ") "; });
    auto used = items.OnPlaceableUsed.Listen([&](const std::string& id) { told += "used " + id + " "; });
    items.Add("portal", 2);
    items.Add("portal", 0);
    items.Add("  ", 3);
    items.Set("PORTAL", 1);
    CHECK(items.TryUse("portal"));
    CHECK(!items.TryUse("portal"));
    CHECK(items.HasAmount("portal", 0));
    CHECK_EQUAL(told, "portal=2(2) PORTAL=1(-1) used portal portal=0(-1) ");
}

TEST("upgrades rise to their highest level, under whatever name they were stored, and are there after a restart") {
    Device d;
    Device::Store(R"({"version":13,"upgradeLevels":[{"id":"ExtraLife","level":1},{"id":"extra_lives","level":2},{"id":" AICORE ","level":4},{"id":""}]})");
    d.Start();
    std::string told;
    auto heard = d.upgrades->OnUpgradeChanged.Listen([&](const UpgradeChangedEventArgs& e) { told += e.Id + "=" + std::to_string(e.NewLevel) + "+" + std::to_string(e.Added()) + " "; });
    CHECK(d.upgrades->GetLevel("extra_lives") == 2 && d.upgrades->GetLevel("ai_core") == 4);
    CHECK(d.upgrades->AddUpgrade(" EXTRA_LIVES", 5));
    CHECK(!d.upgrades->AddUpgrade("extra_lives"));
    CHECK(!d.upgrades->AddUpgrade("  "));
    CHECK(d.upgrades->AddUpgrade("ai_core", 0) && d.upgrades->AddUpgrade("ai_core", 2147483647));   // without a highest level: up to the largest int
    CHECK_EQUAL(told, "extra_lives=3+1 ai_core=5+1 ai_core=2147483647+2147483642 ");
    d.upgrades->SetLevel("ai_core", 4);
    d.upgrades->AddFragmentSpawnChanceUpgrade("Blue", 3);
    Wait(1);
    d.Start();
    struct Case { const char* id; float perLevel, multiplier; } cases[] = {{"extra_lives", 0.2f, 1.6f}, {"ai_core", 0.1f, 1.4f}, {"enemy_loot", 0.3f, 1}};
    for (auto& c : cases) {
        CHECK_NEAR(d.upgrades->GetEffectPerLevel(c.id, 0.3f), c.perLevel, 1e-6);
        CHECK_NEAR(UpgradeManager::Multiplier(c.id, 0.3f), c.multiplier, 1e-6);
    }
    CHECK_NEAR(d.upgrades->GetFragmentSpawnChanceMultiplier("BLUE"), 1.15f, 1e-6);
    d.upgrades->SetLevel("extra_lives", 9);               // as a changed profile may contain
    CHECK_NEAR(UpgradeManager::Multiplier("extra_lives", 0.3f), 1.6f, 1e-6);
    const struct { int level, coins, paid; } bonuses[] = {{0, 7, 7}, {50, 3, 4}, {50, 5, 8}, {10, 15, 16}};   // 4.5, 7.5 and 16.5, in single precision
    for (auto& b : bonuses) {
        d.upgrades->SetLevel("data_compression", b.level);
        CHECK_EQUAL(RunSessionManager().ComputeCoinsWithGlobalBonus(b.coins), b.paid);
    }
}

TEST("rules cap, refuse and change the effects of upgrades, those of a higher priority first") {
    LogCatcher log("on purpose");
    struct Rule final : IUpgradeRule {
        int priority, most;
        std::string* heard;
        Rule(int p, int m, std::string* h) : priority(p), most(m), heard(h) {}
        int Priority() const override { return priority; }
        bool BeforeAdd(const std::string&, int& levels) override { *heard += std::to_string(priority); levels = std::min(levels, most); return most >= 0; }
        float ModifyEffect(std::string_view, float effect) override { return effect * 2; }
    };
    Device d;
    d.Start();
    std::string heard, reason;
    auto two = std::make_shared<Rule>(1, 2, &heard), none = std::make_shared<Rule>(2, 0, &heard), veto = std::make_shared<Rule>(3, -1, &heard);
    for (auto& rule : {two, two, none}) d.upgrades->RegisterRule(rule);
    CHECK(!d.upgrades->TryAddUpgrade("ai_core", 5, reason));
    CHECK_EQUAL(reason, "No levels to add after rules");
    CHECK_EQUAL(heard, "21");
    d.upgrades->UnregisterRule(none);
    CHECK(d.upgrades->TryAddUpgrade("ai_core", 5, reason) && d.upgrades->GetLevel("ai_core") == 2);
    CHECK_NEAR(d.upgrades->GetGenericSpawnChanceMultiplier("ai_core"), 2.2f, 1e-6);

    struct Broken final : IUpgradeRule {
        int Priority() const override { return 4; }
        bool BeforeAdd(const std::string&, int&) override { throw std::runtime_error("fails on purpose"); }
        void AfterAdd(const std::string&, int) override { throw std::runtime_error("fails on purpose"); }
        float ModifyEffect(std::string_view, float) override { throw std::runtime_error("fails on purpose"); }
    };
    d.upgrades->RegisterRule(std::make_shared<Broken>());
    CHECK(d.upgrades->AddUpgrade("ai_core") && d.upgrades->GetLevel("ai_core") == 3);
    CHECK_NEAR(d.upgrades->GetModifiedEffect("ai_core", 1), 2, 1e-6);

    d.upgrades->RegisterRule(veto);
    CHECK(!d.upgrades->TryAddUpgrade("ai_core", 1, reason));
    CHECK_EQUAL(reason, "Vetoed by rule");
    CHECK(!d.upgrades->TryAddUpgrade(" ", 1, reason));
    CHECK_EQUAL(reason, "Invalid upgrade id");
}

TEST("a definition spreads its effect over its levels") {
    UpgradeDefinitionSO capped, endless;
    capped.maxLevel = 5;
    capped.maxEffect = 0.5f;
    struct Case { const UpgradeDefinitionSO& upgrade; int level; float effect; } cases[] = {
        {capped, 0, 0}, {capped, 2, 0.2f}, {capped, 7, 0.5f}, {endless, 3, 0.3f}, {endless, 15, 1}};
    for (auto& c : cases) CHECK_NEAR(c.upgrade.GetEffectValue(c.level), c.effect, 1e-6);
}

TEST("values are combined according to their mode, and halves round to the even number") {
    using enum ValueCalculationMode;
    struct Case { ValueCalculationMode mode; int base; float param, result; int whole, reward; } cases[] = {
        {Add, 10, 2.5f, 12.5f, 12, 2}, {Multiply, 100, 1.25f, 125, 125, 25}, {Multiply, 3, 1.5f, 4.5f, 4, 2}, {Override, 7, 3.5f, 3.5f, 4, 4},
        {Flag, 16777217, 3.5f, 16777216, 16777217, 0}};   // a float can't hold this one
    for (auto& c : cases) {
        CHECK_EQUAL(Calculate(c.mode, float(c.base), c.param), c.result);
        CHECK_EQUAL(Calculate(c.mode, c.base, c.param), c.whole);
        CHECK_EQUAL(GetRewardAmount(c.mode, c.base, c.param), c.reward);
    }
}

TEST("the first run already has its character: the managers pass the content on before a scene begins") {
    Device d;
    UseGameAssets();
    Preloader::InitializeManagersOrdered(*Assets::Find<PreloaderConfigSO>("game-start"));
    PlayerManager::Instance->LoadPlayerData();
    CHECK(PlayerManager::Instance->IsReady());
    CHECK(PlayerManager::Instance->GetSelectedCharacterData());
    CHECK(PlayerManager::Instance->SelectedCharacterSkin());
}
