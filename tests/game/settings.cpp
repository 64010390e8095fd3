// What the player has set, and how it survives whatever stands in its file.
#include "game/core/SettingsManager.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/platform/device.h"
#include "engine/storage/storage.h"
#include "game/core/EventBus.h"
#include "engine/draw/sprite.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/RunResult.h"
#include "game/core/SceneLoader.h"
#include "game/core/calls.h"
#include "game/menus/SettingsScreen.h"
#include "game/run/GameplayManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/UIManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <filesystem>

namespace {
struct SettingsFolder {
    std::filesystem::path path = std::filesystem::temp_directory_path() / "bitsprint-settings-test";
    SettingsFolder() { std::filesystem::remove_all(path); SetDataFolder(path.string()); }
    ~SettingsFolder() {                                   // the next test finds the settings of a new player
        FlushStorage();
        std::filesystem::remove_all(path);
        SetDataFolder(std::filesystem::temp_directory_path());
        SettingsManager::Load();
    }
    std::string File(const char* name = "settings.json") const { return ReadWholeFile((path / name).string()).value_or("none"); }
};
std::string Set() { return Format("{0} {1} {2} {3}", SettingsManager::MasterVolume(), SettingsManager::MusicVolume(), SettingsManager::SFXVolume(), SettingsManager::Vibration()); }
}

TEST("settings: what can be read of a file is kept, what can't is set aside, and old files are brought up to date") {
    LogCatcher log;
    SettingsFolder folder;
    struct { const char* file; const char* set; bool rewritten, setAside; } cases[] = {
        {R"({"Version":2,"MasterVolume":0.4,"MusicVolume":0.3,"SFXVolume":0,"Vibration":false})", "0.4 0.3 0 False", false, false},
        {R"({"Version":1,"MasterVolume":0.4,"MusicVolume":1,"SFXVolume":0,"Vibration":true})", "0.4 1 0.4 True", true, false},
        {R"({"Version":1,"MasterVolume":0.4,"MusicVolume":1,"SFXVolume":0.7,"Vibration":true})", "0.4 1 0.7 True", true, false},
        {R"({"Version":5,"MasterVolume":0.4,"New":[1]})", "0.4 1 1 True", true, false},
        {R"({"Version":2,"MasterVolume":"loud","MusicVolume":1e300,"SFXVolume":0.2,"Vibration":3})", "1 1 0.2 True", false, true},
        {"{\"Version\":2,\"MasterVol", "1 1 1 True", true, true},
        {"[[[[", "1 1 1 True", true, true},
        {"", "1 1 1 True", true, true}};
    for (auto& c : cases) {
        std::filesystem::remove_all(folder.path);
        SetDataFolder(folder.path.string());
        CHECK(WriteTextFile("settings.json", c.file));
        SettingsManager::Load();
        CHECK_EQUAL(Set(), c.set);
        FlushStorage();
        CHECK_EQUAL(folder.File() != c.file, c.rewritten);
        CHECK_EQUAL(folder.File("settings.json.damaged") == c.file, c.setAside);
    }
    SeededRandom dice(1);
    for (int round = 0; round < 200; round++) {
        std::string text = ToJson(SettingsManager::SettingsData(), true);
        for (int i = 0; i < 3; i++) text[size_t(dice.Next(int(text.size())))] = char(dice.Next(256));
        SaveTextFile("settings.json", text);
        SettingsManager::Load();
        SettingsManager::SetMusicVolume(0.25f);
        CHECK_EQUAL(SettingsManager::MusicVolume(), 0.25f);
    }
}

TEST("settings: a slider's changes take effect at once and are written once, in the background") {
    SettingsFolder folder;
    std::string told;
    auto music = EventBus::Instance().SubscribeWithToken<MusicVolumeChangedEvent>([&](auto& e) { told += Format("music {0}, ", e.Value); });
    auto saved = EventBus::Instance().SubscribeWithToken<SettingsSavedEvent>([&](auto&) { told += "saved, "; });
    SettingsManager::Load();
    FlushStorage();
    CHECK(folder.File().find("\n    \"SFXVolume\": 1.0,") != std::string::npos && told.empty());
    for (float volume : {0.5f, 0.5f, 0.75f, 7.f, NAN}) { SettingsManager::SetMusicVolume(volume); Frames(1); FinishWriting(); }
    CHECK_EQUAL(told, "music 0.5, music 0.75, music 1, ");
    for (int i = 0; i < 200 && !told.ends_with("saved, "); i++) { Frames(1); FinishWriting(); }
    CHECK_EQUAL(told, "music 0.5, music 0.75, music 1, saved, ");

    int buzzes = 0;
    static int* count;
    count = &buzzes;
    auto usual = std::exchange(::Device::Vibrate, [] { ++*count; });
    for (bool on : {true, false}) { SettingsManager::SetVibration(on); Vibrate(); }
    CHECK_EQUAL(buzzes, 1);
    ::Device::Vibrate = usual;
    PutGameAside(true);                                   // no frame may follow
    CHECK(folder.File().find("\"Vibration\": false") != std::string::npos);
    PutGameAside(false);
}

TEST("settings: each volume's icon shows whether it is muted") {
    UseGameAssets();
    SettingsFolder folder;
    Instantiate(Assets::Find<Template>("ui-manager"))->GetComponent<UIManager>()->ShowDialog("Settings");
    struct { const char *slider, *icon, *muted, *low, *high; } rows[] = {
        {"masterSlider", "masterIcon", "volume-muted", "volume-low", "volume-high"}, {"musicSlider", "musicIcon", "music-muted", "music-low", "music-note"},
        {"sfxSlider", "sfxIcon", "sound-muted", "sound-low", "sound-wave"}};
    for (auto& row : rows) {
        auto shown = [&](float volume) {
            FindObject(row.slider)->GetComponent<Slider>()->SetValue(volume);
            return FindObject(row.icon)->GetComponent<Image>()->sprite->name;
        };
        CHECK_EQUAL(shown(0.01f), row.muted);
        CHECK_EQUAL(shown(0.49f), row.low);
        CHECK_EQUAL(shown(0.5f), row.high);
    }
}

TEST("settings: the tutorial is offered if there is one, asks first, and ends the current run with its rewards") {
    UseGameAssets();
    Assets::LoadText("lesson-content: GameContentCatalogSO { tutorialLevelConfig: LevelConfigSO { } }  lesson-game { GameManager { contentCatalog: lesson-content } }", "lesson.txt");
    static std::string happened;
    auto ended = IRun::OnResult.Listen([](const RunResult& run) { happened += run.runIsOver ? "run over, " : "level over, "; });
    auto ui = Instantiate(Assets::Find<Template>("ui-manager"))->GetComponent<UIManager>();
    (new GameObject("run"))->AddComponent<GameplayManager>();
    (new GameObject("loader"))->AddComponent<SceneLoader>();
    auto click = [](const char* button) {
        GameObject* found = FindObject(button);
        if (!found) return false;
        found->GetComponent<Button>()->Click();
        return true;
    };

    ui->ShowDialog("Settings");
    CHECK(!click("replayTutorialButton"));
    Instantiate(Assets::Find<Template>("lesson-game"));
    ui->ShowDialog("Settings");                           // a second time: each click still counts once
    Wait(0.3);                                            // until it is visible
    for (const char* answer : {"cancelButton", "confirmButton"}) {
        CHECK(happened.empty() && click("replayTutorialButton"));
        Wait(0.3);
        CHECK(click(answer));
        Wait(0.5);
    }
    CHECK_EQUAL(happened, "run over, ");
    CHECK(ui->IsScreenActive("Loading"));
    CHECK(std::exchange(TutorialLevelLauncher::IsTutorialRun, false));
}
