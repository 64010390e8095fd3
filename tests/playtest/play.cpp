#include "tests/playtest/play.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/draw/draw.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/platform/device.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/sound/wave.h"
#include "engine/storage/storage.h"
#include "engine/ui/check.h"
#include "engine/ui/controls.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/ads/LocalAdsService.h"
#include "game/cards/ExploitRevealScreen.h"
#include "game/core/ContentList.h"
#include "game/core/LocalAppUpdateService.h"
#include "game/core/LocalGamesService.h"
#include "game/core/LocalizationManager.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SceneLoader.h"
#include "game/core/calls.h"
#include "game/debug/tools.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/UpgradeManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/game.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/ScrollService.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/Scrollable.h"
#include "game/menus/StartRun.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ScreenNames.h"
#include "tests/playtest/belongings.h"
#include "tests/playtest/buttons.h"
#include "tests/playtest/card.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/foresight.h"
#include "tests/playtest/hacker.h"
#include "tests/playtest/runner.h"
#include <array>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <span>
#include <thread>
#include <unistd.h>

namespace {
constexpr int FrameRate = 60, WeakFrameRate = 30;
constexpr int SoundRate = 44100;
constexpr double LongFrame = 0.008;                       // seconds of work: a phone needs about twice as long
constexpr double Patience = 30;                           // seconds that `wait screen` and `wait state` wait when they name none
constexpr float FairWarning = 0.8f;                       // seconds between a threat's coming into view and the last move that saves
constexpr double FilmStep = 0.1;                          // seconds between two pictures of a film
constexpr int OtherTouches = 3;                           // of a monkey, for one of each button
constexpr int FramesToLook = 40;                          // for a screen to come in, and another button to be chosen
constexpr double LayoutTime = 0.05;                       // seconds until a screen has found its new shape

const std::map<std::string, SystemLanguage> Languages = {{"en", SystemLanguage::English}, {"pl", SystemLanguage::Polish}};
const std::map<std::string, LocalAdsService::Mood> AdMoods = {
    {"reward", LocalAdsService::Ready}, {"fail", LocalAdsService::Fail}, {"slow", LocalAdsService::Slow}, {"silent", LocalAdsService::Silent},
    {"broken", LocalAdsService::Broken}, {"offline", LocalAdsService::Ready}};
const std::map<std::string, const char*> Starts = {{"boot", "Preloader"}, {"menu", "MainMenu"}, {"sandbox", "Sandbox"}, {"run", "Gameplay"}};
const std::map<std::string, std::pair<ServiceMood, float>> Moods = {   // and seconds before an answer
    {"answers", {ServiceMood::Answers, 0.f}}, {"fails", {ServiceMood::Fails, 0.2f}}, {"slow", {ServiceMood::Answers, 4.f}}, {"silent", {ServiceMood::Silent, 0.f}}};
const std::map<std::string, std::string> Shapes = {{"4-3", "1440x1080"}, {"16-9", "1920x1080"}, {"21-9", "2520x1080-90"}};

class Play {
public:
    explicit Play(const PlayOptions& options) : _options(options) {
        if (auto before = _options.names.find("errors"); before != _options.names.end()) _errorsBefore = before->second.Number();
    }

    void Run() {
        std::ifstream file(_options.script);
        if (!file) throw StepFailed("there is no script '" + _options.script + "'");
        std::vector<std::string> lines;
        for (std::string line; std::getline(file, line);) lines.push_back(line);

        SetDevice(_options.device);
        Input::SetTouchscreen(true);
        SetDataFolder(_options.data);
        setenv("XDG_DESKTOP_DIR", _options.data.c_str(), 1);   // where a developer's screenshots go
        Random::SeedEverything(_options.seed);
        Time::utc = _options.clock;
        SetAds(_options.ads);
        SetPhone();
        SetUpGame(App::FindAssets());
        for (line = std::max(1, _options.line); line <= int(lines.size()); line++) Do(Split(lines[size_t(line - 1)]));
        EndGame();
    }

    void SaveSound() const { if (!_options.sound.empty() && !WriteWave(_options.sound, {SoundRate, _heard})) std::printf("%s can't be written\n", _options.sound.c_str()); }

    int line = 0;
    std::string Turn() const {                            // of the innermost loop over words
        for (auto loop = _loops.rbegin(); loop != _loops.rend(); ++loop) if (!loop->words.empty()) return loop->words.front();
        return "";
    }
    struct Command {
        const char* name;
        const char* usage;
        void (Play::*step)(Words);
        bool setsPhoneUp = false;                         // may stand before the game starts
    };
    static const std::vector<Command> Commands;

private:
    // ---- reading ----

    static std::vector<std::string> Split(const std::string& text) {   // quoted words may hold blanks; # starts a comment
        std::vector<std::string> words;
        for (size_t i = 0; (i = text.find_first_not_of(" \t\r", i)) != text.npos && text[i] != '#';) {
            size_t end = text[i] == '"' ? text.find('"', i + 1) + 1 : text.find_first_of(" \t\r", i);
            words.push_back(text.substr(i, end - i));
            if (end == text.npos || end == 0) break;
            i = end;
        }
        return words;
    }

    void Do(std::vector<std::string> words) {
        if (words.empty()) return;
        if (!Turn().empty()) std::ranges::replace(words, "$", Turn());
        std::vector<std::string_view> names;
        for (auto& c : Commands) {
            names.push_back(c.name);
            if (words[0] != c.name) continue;
            _command = &c;
            if (!_started && !c.setsPhoneUp) StartNow();
            return (this->*c.step)(Words(words).subspan(1));
        }
        throw StepFailed("there is no step '" + words[0] + "'" + DidYouMean(words[0], names));
    }

    [[noreturn]] void Misread() const { throw StepFailed(std::string("expected: ") + _command->name + " " + _command->usage); }
    void Need(bool understood) const { if (!understood) Misread(); }
    Value Get(Words words) {
        CountErrors();
        return Evaluate(words, _options.names);
    }
    void CountErrors() { _options.names["errors"] = _errorsBefore + LogErrorCount(); }
    double Number(Words words, size_t i) { Need(i < words.size()); return Get(words.subspan(i, 1)).Number(); }

    struct Comparison {
        Words left, right;
        std::string sign;
    };
    Comparison Compare(Words words) const {
        for (size_t i = 1; i + 1 < words.size(); i++)
            if (IsComparison(words[i])) return {words.first(i), words.subspan(i + 1), words[i]};
        Misread();
    }
    bool Holds(const Comparison& c) { return Get(c.left).Holds(c.sign, Get(c.right)); }
    static std::string Join(Words words) {
        std::string all;
        for (auto& w : words) (all += all.empty() ? "" : " ") += w;
        return all;
    }
    [[noreturn]] void Broken(const Comparison& c, const std::string& when) {
        std::string right = Join(c.right), value = Get(c.right).Text();
        throw StepFailed("expected " + Join(c.left) + " " + c.sign + " " + right + (right == value ? "" : " (" + value + ")") + when + ", found " + Get(c.left).Text());
    }

    // ---- time ----

    void Frame() {
        if (_running && !RefuseCard() && (_runner.modest || !_hacker.Step(_finger))) _runner.Step(_finger);
        _finger.Step();
        _otherFinger.Step();
        if (_options.hitches) DrawnFrame(); else RunFrame(1. / _frameRate, false);
        if (!_options.sound.empty()) Listen();
        if (Time::frameCount % 60 == 0) FinishWriting();  // the phone's disk needs no longer, however fast its time passes here
        if (!_options.owned.empty() && !Belongings::Now().empty()) {   // loaded again after the last process died
            std::string before = std::exchange(_options.owned, "");
            if (!Belongings::Match(before)) throw StepFailed("the player had " + before + " and now has " + Belongings::Now());
        }
        _belongings.Note();
    }
    void Listen() {
        std::array<float, 2 * SoundRate / WeakFrameRate> heard;
        const std::span frame = std::span(heard).first(size_t(2 * SoundRate / _frameRate));
        RecordSound(frame, SoundRate);
        for (float s : frame) _heard.push_back(int16_t(s * 32767));
    }
    // Takes as long as on a phone, and is named when it would miss the next picture.
    void DrawnFrame() {
        using Clock = std::chrono::steady_clock;
        static auto next = Clock::now();
        std::this_thread::sleep_until(next);
        const auto start = Clock::now();
        next = start + std::chrono::microseconds(RoundHalfEven(1e6 / _frameRate));
        const double before = ThreadTime(), driverBefore = Card::time;
        RunFrame(1. / _frameRate);
        const double driver = Card::time - driverBefore, own = ThreadTime() - before - driver;
        if (own + driver < LongFrame) return;
        std::printf("line %d, scene %s, screen %s: %.1f ms of own work, %.1f ms of the graphics driver; %.0f MB of pictures\n", line, World::SceneName().c_str(),
                    Get(std::array{std::string("screen")}).Text().c_str(), own * 1000, driver * 1000, double(Card::pictures) / (1 << 20));
    }
    void Frames(double seconds) { for (int i = RoundHalfEven(seconds * _frameRate); i > 0; i--) Frame(); }

    void WaitUntil(const Comparison& c, double seconds) {
        for (int i = RoundHalfEven(seconds * _frameRate); !Holds(c); i--) {
            if (i <= 0) Broken(c, " within " + Value(seconds).Text() + " seconds");
            Frame();
        }
    }

    void Wait(Words w) {
        if (w.size() >= 2 && w.size() <= 3 && (w[0] == "screen" || w[0] == "state"))
            return WaitUntil({w.first(1), w.subspan(1, 1), "="}, w.size() == 3 ? Number(w, 2) : Patience);
        if (w.size() < 4) return Frames(Get(w).Number());
        WaitUntil(Compare(w.first(w.size() - 1)), Number(w, w.size() - 1));
    }

    // ---- the finger ----

    void Finish() { while (_finger.Busy() || _otherFinger.Busy()) Frame(); }

    void Tap(Words w) {
        const bool dies = w.size() > 1 && w.back() == "kill";
        if (dies) w = w.first(w.size() - 1);
        Need(w.size() == 1 || w.size() == 2);
        _finger.Tap(w.size() == 1 ? FindButton(Unquoted(w[0])) : Vec2{float(Number(w, 0)), float(Number(w, 1))});
        if (!dies) return Finish();
        for (int i = (_options.seed + line) % 12; i > 0; i--) Frame();   // each seed dies in another one
        Kill(w);
    }
    void Drag(Words w) {
        Need(w.size() == 5 || (w.size() == 6 && w[5] == "hold"));
        _finger.Drag({float(Number(w, 0)), float(Number(w, 1))}, {float(Number(w, 2)), float(Number(w, 3))}, Number(w, 4), w.size() == 5);
        Finish();
    }
    void Lift(Words w) {
        Need(w.empty());
        _finger.Lift();
        Finish();
    }
    void Swipe(Words w) {
        static const std::map<std::string, Vec2, std::less<>> ways = {{"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}};
        Need(w.size() == 1 && ways.count(w[0]));
        _finger.Swipe(ways.at(w[0]));
        Finish();
    }
    void Key(Words w) {
        Need(w.size() == 1);
        for (bool pressed : {true, false}) { Input::FeedKey(w[0], pressed); Frame(); }
    }
    void RunnerOnOff(Words w) {
        Need(w.size() == 1 && (w[0] == "on" || w[0] == "off" || w[0] == "slips" || w[0] == "modest"));
        _running = w[0] != "off";
        _runner.modest = w[0] == "modest";
        _runner.slips.reset();
        if (w[0] == "slips") _runner.slips.emplace(_options.seed);
    }
    void Survive(Words w) {
        Need(w.size() == 1);
        _running = _runner.measures = true;
        _runner.shortest = {};
        const int lost = RunSessionManager::Instance->TotalLivesLost;
        for (int frame = 0, frames = RoundHalfEven(Number(w, 0) * _frameRate); frame < frames; frame++) {
            auto& run = *GameplayManager::Instance;
            const float speed = run.GlobalMoveSpeed();        // a hit slows it down
            Frame();
            if (RunSessionManager::Instance->TotalLivesLost == lost && !run.lives.IsCaught()) continue;
            throw StepFailed(Format("the player was hurt after {0:F1} seconds, on {1}, at {2:F1} units a second", double(frame) / _frameRate,
                                    Get(std::array{std::string("segment")}).Text(), speed));
        }
        _runner.measures = false;
        auto& warning = _runner.shortest;
        if (warning.seconds < FairWarning)
            throw StepFailed(Format("{0} on {1} left {2:F2} seconds to see it and move, at {3:F1} units a second", warning.threat, warning.place, warning.seconds, warning.speed));
    }
    // Somebody who can't read: he mostly taps what looks like a button, now and then with another finger, too. Meanwhile the phone
    // does what phones do.
    void Monkey(Words w) {
        static const std::vector<std::string> mishaps[] = {
            {"background", "foreground"}, {"key Escape"}, {"clock +3h"}, {"clock -1d"}, {"ads reward"}, {"ads fail"}, {"ads slow"}, {"ads silent"}, {"ads broken"},
            {"ads offline"}, {"service cloud slow"}, {"service cloud answers"}, {"device 1440x1080"}, {"device 2520x1080-90"}, {"device 1920x1080"}};
        SeededRandom dice(_options.seed + line * 1000 + Time::frameCount);
        auto somewhere = [&] { return Vec2{float(dice.Next()), float(dice.Next())} * Screen::Size(); };
        auto touch = [&](Finger& finger) {
            auto buttons = ButtonsInReach();
            const int choice = dice.Next(int(buttons.size()) + OtherTouches);
            if (choice < int(buttons.size())) finger.Tap(buttons[size_t(choice)].middle);
            else if (dice.Next(2) == 0) finger.Tap(somewhere());
            else finger.Drag(somewhere(), somewhere(), dice.Next() * 0.4);
            _options.names["touches"] = _options.names["touches"].Number() + 1;
        };
        const bool dies = w.size() > 1 && w.back() == "kill";
        double seconds = Get(dies ? w.first(w.size() - 1) : w).Number();
        for (int i = RoundHalfEven((dies ? seconds * dice.Next() : seconds) * _frameRate); i > 0; i--) {
            if (!_finger.Busy() && dice.Next(4) == 0) touch(_finger);
            if (!_otherFinger.Busy() && dice.Next(100) == 0) touch(_otherFinger);
            if (dice.Next(600) == 0) for (auto& step : mishaps[dice.Next(int(std::size(mishaps)))]) Do(Split(step));
            Frame();
            if (!_belongings.Loss().empty()) throw StepFailed(_belongings.Loss());
        }
        if (dies) Kill(w);
        Finish();
    }

    // Like somebody who is lost: he tries whatever button he tried least.
    void Seek(Words w) {
        Need(w.size() >= 4);
        const Comparison goal = Compare(w.first(w.size() - 1));
        std::map<std::string, int> tried;
        int rest = 0;
        for (int i = RoundHalfEven(Number(w, w.size() - 1) * _frameRate); _finger.Busy() || !Holds(goal); i--) {   // the last tap may lead away again
            if (i <= 0) Broken(goal, " after these buttons:" + Tried(tried));
            const std::string screen = Get(std::array{std::string("screen")}).Text();
            const bool plays = screen == ScreenNames::MicroGame || screen == ScreenNames::Tutorial || screen == ScreenNames::HUD;
            if (!(plays && _hacker.Step(_finger)) && !_finger.Busy() && --rest <= 0) {
                auto all = ButtonsInReach();
                all.push_back({"nothing", Screen::Size() / 2});   // "tap to open"
                auto next = std::ranges::min_element(all, {}, [&](auto& b) { return tried[screen + "/" + b.name]; });
                tried[screen + "/" + next->name]++;
                _finger.Tap(next->middle);
                rest = FramesToLook;
            }
            Frame();
        }
    }
    static std::string Tried(const std::map<std::string, int>& buttons) {
        std::string all;
        for (auto& [name, times] : buttons) all += " " + name + " " + std::to_string(times);
        return all.empty() ? " none" : all;
    }

    // ---- a new run, as the menus begin one ----

    static int FindLevel(const std::string& id) {
        auto& content = GameManager::Content();
        for (int level = 0; level < content.LevelCount(); level++) if (content.GetLevelByIndex(level)->Id() == id) return level;
        throw StepFailed("there is no level '" + id + "'");
    }
    void PlayLevel(Words w) {
        static const std::map<std::string, GameMode> modes = {{"", GameMode::LevelRun}, {"endless", GameMode::Endless}, {"modifiers", GameMode::Modifiers}};
        const std::string mode = w.size() == 2 ? w[1] : "";
        Need((w.size() == 1 || w.size() == 2) && modes.count(mode));
        PlayerManager::Instance->SetSelectedLevel(FindLevel(w[0]));
        PlayerManager::Instance->SelectedGameMode = modes.at(mode);
        if (RunSessionManager::Instance) RunSessionManager::Instance->EndRun();
        while (SceneLoader::Instance->IsLoading()) Frame();   // nobody starts a run while he leaves one
        Ref before = GameplayManager::Instance;
        StartRun();
        while (before) Frame();
    }

    // The runner plays by the plain rules: it throws away what a treasure holds.
    bool RefuseCard() {
        if (!FindLive<ExploitRevealScreen>()) return false;
        GameObject* button = FindObject("discardButton");
        if (!_finger.Busy() && button->GetComponent<Button>()->IsInteractable()) _finger.Tap(RectTransform::Of(button)->ScreenPoint());
        return true;
    }

    // ---- what may be met by chance stands there on purpose ----

    void Put(Words w) {
        Need(w.size() == 2 || w.size() == 3);
        const Template* item = Assets::Find<Template>(w[0]);
        if (!item) throw StepFailed("there is no template '" + w[0] + "'");
        auto& run = *GameplayManager::Instance;
        float x = run.PlayerTargetX + float(Number(w, 1)), height = w.size() == 3 ? float(Number(w, 2)) : 0;
        auto* place = new GameObject("put");              // goes with the road, and with the level
        place->SetPosition({x, 0});
        place->AddComponent<Scrollable>()->SetInitialX(x + run.scrollService->Distance());
        SpawnPooled(item, {x, run.FindFirstSegmentGroundY(x) + height}, place);
    }
    void Road(Words w) {
        auto& generator = *GameplayManager::Instance->levelGenerator;
        auto* pieces = Assets::Create<SegmentSequenceSO>("asked for");
        for (auto& name : w) {
            Template* piece = Assets::Find<Template>(name);
            if (!piece || !piece->Get<LevelSegment>()) throw StepFailed("there is no piece of road '" + name + "'");
            pieces->items.push_back({piece});
        }
        generator.TrimSegmentsAheadOfPlayer(0);
        generator.QueueStartupSequence(pieces);
    }
    void Pet(Words w) {
        Need(w.size() == 1 || w.size() == 2);
        auto& player = *PlayerManager::Instance;
        player.UnlockPet(w[0]);
        if (!player.SelectPet(w[0])) throw StepFailed("there is no pet '" + w[0] + "'");
        if (w.size() == 2) player.PetProgress().AddXP(w[0], int(Number(w, 1)), player.GetSelectedPetData()->evolution.get());
    }
    void Egg(Words w) {
        Need(w.size() == 2);
        auto& player = *PlayerManager::Instance;
        if (!player.FindEggDefinition(w[0])) throw StepFailed("there is no egg '" + w[0] + "'");
        player.PetProgress().AddEgg(w[0]);
        player.PetProgress().AddIncubationProgress(float(Number(w, 1)), w[0], [&](std::string_view id) { return player.FindEggDefinition(id); });
        player.SelectEgg(w[0]);
    }
    void Character(Words w) {
        Need(w.size() == 1 || w.size() == 2);
        auto& player = *PlayerManager::Instance;
        player.UnlockCharacter(w[0]);
        if (!player.SelectCharacter(w[0])) throw StepFailed("there is no character '" + w[0] + "'");
        if (w.size() == 1) return;
        const CharacterData* character = player.GetSelectedCharacterData();
        CharacterAssetLoader::Load(character);
        SkinData* skin = FindEntry(character->Visuals()->skins, &SkinData::SkinName, w[1]);
        player.Unlock(skin);
        if (!player.Select(skin)) throw StepFailed("there is no skin '" + w[1] + "' for " + w[0]);
    }
    void Own(Words w) {
        Need(w.size() == 2);
        const int count = int(Number(w, 1));
        auto& content = GameManager::Content();
        if (content.GetPlaceable(w[0])) PlaceableInventory::OfPlayer->Set(w[0], count);
        else if (content.GetCurrency(w[0])) CurrencyManager::OfPlayer->SetCurrency(w[0], count);
        else if (content.GetUpgrade(w[0])) UpgradeManager::Instance->SetLevel(w[0], count);
        else throw StepFailed("there is no placeable, currency or upgrade '" + w[0] + "'");
    }
    void Won(Words w) {
        Need(w.size() == 2);
        const int level = FindLevel(w[0]);
        PlayerManager::Instance->UnlockLevel(level);
        PlayerManager::Instance->SetLevelStars(level, int(Number(w, 1)));
    }
    void Cards(Words w) {
        PlayerManager::Instance->Exploits().LoadFromPlayerData({w.begin(), w.end()}, ExploitManager::DefaultSlotCount);
        SaveProfile();
    }
    void Open(Words w) {
        Need(w.size() == 1);
        ShowScreen(w[0]);
    }
    void Treasure(Words w) {
        Need(w.size() == 1);
        ExploitSO* card = PlayerManager::Instance->Exploits().Database()->Get(w[0]);
        if (!card) throw StepFailed("there is no exploit '" + w[0] + "'");
        ExploitOffer::Remember(card);
        PlayerManager::Instance->StartRoutine(ExploitOffer::Make(card));
    }
    void Learned(Words w) {
        Need(w.empty());
        TutorialLevelLauncher::MarkTutorialCompleted();
    }
    void Rule(Words w) {
        auto& modifiers = *GameplayModifierManager::Instance;
        auto* rule = w.empty() ? nullptr : modifiers.Database()->Get(w[0]);
        Need(rule && (w.size() == 1 || (w.size() == 2 && w[1] == "off")));
        if (w.size() == 1) modifiers.Add(rule); else modifiers.Remove(rule);
    }

    // ---- loops; they end with the process ----

    void Repeat(Words w) {
        if (w.size() > 1) _loops.push_back({line, int(w.size()) - 1, {w.begin(), w.end()}});
        else _loops.push_back({line, int(Number(w, 0)) - 1, {}});
    }
    void Again(Words) {
        Need(!_loops.empty());
        Loop& loop = _loops.back();
        if (loop.left-- <= 0) return _loops.pop_back();
        line = loop.line;
        if (!loop.words.empty()) loop.words.erase(loop.words.begin());
    }

    // ---- values ----

    void Let(Words w) {
        Need(w.size() >= 3 && w[1] == "=");
        _options.names[w[0]] = Get(w.subspan(2));
    }
    void Expect(Words w) {
        Comparison c = Compare(w);
        if (!Holds(c)) Broken(c, "");
    }
    void Print(Words w) { std::printf("%s: %s\n", Join(w).c_str(), Get(w).Text().c_str()); }

    // ---- the phone ----

    void Background(Words) {
        FocusGame(false);
        PutGameAside(true);
    }
    void Foreground(Words) {
        PutGameAside(false);
        FocusGame(true);
    }
    void Clock(Words w) {                                 // the player sets it, travels, or comes back after a week
        Need(w.size() == 1 || w.size() == 2);
        if (w[0][0] == '+' || w[0][0] == '-') {
            static const std::map<std::string, double> units = {{"s", 1}, {"m", 60}, {"h", 3600}, {"d", 86400}};
            char* unit;
            double count = std::strtod(w[0].c_str(), &unit);
            Need(w.size() == 1 && units.count(unit));
            Time::utc += count * units.at(unit);
            return;
        }
        std::tm date{};
        const std::string text = Join(w);
        const char* end = strptime(text.c_str(), w.size() == 1 ? "%Y-%m-%d" : "%Y-%m-%d %H:%M", &date);
        Need(end && !*end);
        Time::utc = double(timegm(&date));
    }
    void Ads(Words w) {
        Need(w.size() == 1 && AdMoods.count(w[0]));
        SetAds(w[0]);
    }
    void SetAds(const std::string& how) {
        _options.ads = how;
        LocalAdsService::mood = AdMoods.at(how);
        Device::CurrentNetwork = how == "offline" ? +[] { return Network::None; } : +[] { return Network::Local; };
    }
    void Start(Words w) {
        Need(!w.empty() && Starts.count(w[0]) && (w.size() == 1 || (w.size() == 2 && w[1] == "developer")));
        if (_started) throw StepFailed("the game goes on already: it starts with the first step, or right after a restart");
        _options.start = w[0];
        _options.developer = w.size() == 2;
        StartNow();
    }
    void StartNow() {
        _started = true;
        if (_options.developer) AddDeveloperTools();
        if (_options.hitches) {
            if (!App::Open({.width = Screen::width, .height = Screen::height, .window = false, .safeArea = Screen::safeArea})) throw StepFailed("no picture can be drawn here");
            Card::rasterise = false;
        }
        if (_options.start == "boot") StartGame(); else StartGameIn(Starts.at(_options.start));
        SetMoods();
        Frame();
    }
    void SetMoods() {
        LocalGamesService* games = FindFirst<LocalGamesService>();
        LocalAppUpdateService* store = FindFirst<LocalAppUpdateService>();
        std::tie(games->signInMood, games->signInDelay) = Moods.at(_options.services["signin"]);
        std::tie(games->mood, games->delay) = Moods.at(_options.services["cloud"]);
        std::tie(store->mood, store->delay) = Moods.at(_options.services["update"]);
    }
    void Service(Words w) {
        Need(w.size() == 2 && _options.services.count(w[0]) && Moods.count(w[1]));
        _options.services[w[0]] = w[1];
        if (_started) SetMoods();
    }
    void Kill(Words) {
        _belongings.Note();                               // also what the last step changed
        _options.owned = _belongings.Lately();
        GoOnInNewProcess();
    }
    void Restart(Words) {
        EndGame();
        GoOnInNewProcess();
    }
    void GoOnInNewProcess() {
        SaveSound();
        std::vector<std::string> words = {"playtest", _options.script, "--shots", _options.shots, "--data", _options.data,
            "--device", _options.device, "--ads", _options.ads, "--start", _options.start, "--seed", std::to_string(_options.seed), "--clock", std::to_string(Time::utc),
            "--line", std::to_string(line + 1)};
        if (_options.developer) words.push_back("--developer");
        if (_options.hitches) words.push_back("--hitches");
        if (_options.weak) words.push_back("--weak");
        if (!_options.owned.empty()) words.insert(words.end(), {"--owned", _options.owned});
        for (auto& [name, mood] : _options.services) words.insert(words.end(), {"--service", name, mood});
        CountErrors();
        for (auto& [name, value] : _options.names) words.insert(words.end(), {"--let", name, value.IsWord() ? '"' + value.Text() + '"' : value.Text()});
        std::vector<char*> list;
        for (auto& w : words) list.push_back(w.data());
        list.push_back(nullptr);
        std::fflush(nullptr);
        execv("/proc/self/exe", list.data());
        throw StepFailed("no new process could be started");
    }

    // ---- pictures ----

    void Shot(Words w) {
        Need(w.size() == 1);
        TakePicture(w[0]);
    }
    void Film(Words w) {
        Need(w.size() == 2);
        const int pictures = RoundHalfEven(Number(w, 1) / FilmStep);
        for (int i = 0; i < pictures; i++) {
            SavePicture(w[0] + "-" + Format("{0:D3}", i));   // faults aren't looked for: what moves may stick out
            Frames(FilmStep);
        }
    }
    void Shots(Words w) {
        Need(w.size() == 1);
        const std::string device = _options.device;
        const SystemLanguage language = LocalizationManager::Instance->GetLanguage();
        for (std::string code : {"pl", "en"}) {
            LocalizationManager::Instance->SetLanguage(Languages.at(code));
            for (auto& [shape, size] : Shapes) {
                SetDevice(size);
                Frames(LayoutTime);
                TakePicture(w[0] + "-" + code + "-" + shape);
            }
        }
        LocalizationManager::Instance->SetLanguage(language);
        SetDevice(device);
        Frames(LayoutTime);
    }
    // Without a folder for pictures all is drawn except for the pixels.
    void SavePicture(const std::string& name) {
        if (!App::IsOpen() && !App::Open({.width = Screen::width, .height = Screen::height, .window = false, .safeArea = Screen::safeArea})) throw StepFailed("no picture can be drawn here");
        const bool rasterised = std::exchange(Card::rasterise, !_options.shots.empty());
        DrawFrame();
        Card::rasterise = rasterised;
        if (_options.shots.empty()) return;
        std::filesystem::create_directories(_options.shots);
        if (!ReadPicture().SavePng(_options.shots + "/" + name + ".png")) throw StepFailed("no picture could be written to " + _options.shots);
    }
    void TakePicture(const std::string& name) {
        SavePicture(name);
        std::string faults;
        for (auto& fault : FindLayoutFaults()) faults += "\n    " + fault;
        if (faults.empty()) return;
        if (_options.shots.empty()) {
            _options.shots = PlayOptions().shots;
            SavePicture(name);
        }
        throw StepFailed("the picture " + name + " shows faults:" + faults);
    }

    void Device(Words w) {
        Need(w.size() == 1);
        SetDevice(w[0]);
    }
    void SetDevice(const std::string& size) {
        int width = 0, height = 0, notch = 0, end = 0;
        if (std::sscanf(size.c_str(), "%dx%d%n", &width, &height, &end) == 2 && size[size_t(end)] == '-') std::sscanf(size.c_str(), "%*dx%*d-%d%n", &notch, &end);
        if (end != int(size.size()) || width < 1 || height < 1 || width > 8192 || height > 8192 || notch < 0 || notch > width / 4)
            throw StepFailed("a device has a width, a height and perhaps a notch, like 1920x1080 or 2520x1080-90, not '" + size + "'");
        _options.device = size;
        App::Resize(width, height, Rect{float(notch), 0, float(width - 2 * notch), float(height)});   // it may lie on either side
    }

    void Phone(Words w) {
        Need(w.size() == 1 && (w[0] == "usual" || w[0] == "weak"));
        if (_started) throw StepFailed("the phone is chosen before the game starts");
        _options.weak = w[0] == "weak";
        SetPhone();
    }
    void SetPhone() {
        if (!_options.weak) return;
        Device::memory = 1500;
        Device::processors = 4;
        Device::graphicsMemory = 400;
        Device::shaderLevel = 35;
        Device::maxTextureSize = 4096;
        _frameRate = _finger.frameRate = _otherFinger.frameRate = WeakFrameRate;
        Foresight::stepsToSwipe = 4;
    }

    void Language(Words w) {
        Need(w.size() == 1 && Languages.count(w[0]));
        LocalizationManager::Instance->SetLanguage(Languages.at(w[0]));
    }

    PlayOptions _options;
    double _errorsBefore = 0;                             // counted by the processes that played the script so far
    const Command* _command = nullptr;
    struct Loop {
        int line, left;
        std::vector<std::string> words;                   // the first is this turn's
    };
    std::vector<Loop> _loops;
    Finger _finger, _otherFinger{1};
    Runner _runner;
    Hacker _hacker;
    Belongings _belongings;
    std::vector<int16_t> _heard;
    int _frameRate = FrameRate;
    bool _running = false, _started = false;
};

const std::vector<Play::Command> Play::Commands = {
    {"start", "boot|menu|run|sandbox [developer] (at the beginning; without it: run. The developer's game has his tools, and the sandbox is one)", &Play::Start, true},
    {"wait", "SECONDS | screen NAME [SECONDS] | state STATE [SECONDS] | VALUE OP VALUE SECONDS", &Play::Wait},
    {"tap", "BUTTON | PARENT/BUTTON | X Y [kill (at some moment, before it counts or after)]", &Play::Tap},
    {"drag", "X Y X Y SECONDS [hold]", &Play::Drag},
    {"lift", "(after a drag that holds)", &Play::Lift},
    {"swipe", "up|down|left|right", &Play::Swipe},
    {"key", "NAME", &Play::Key},
    {"runner", "on|off|slips|modest (slips: reacts like a person, and misses one move in twenty; modest: takes no coin that he can get past, and wins no hack)", &Play::RunnerOnOff},
    {"survive", "SECONDS (the runner plays, is not hurt once, and sees in time what could hurt)", &Play::Survive},
    {"play", "LEVEL [endless|modifiers] (by its id: boot-sector)", &Play::PlayLevel},
    {"put", "TEMPLATE AHEAD [HEIGHT] (on the road, in units from the player and from the ground)", &Play::Put},
    {"road", "SEGMENT... (comes next)", &Play::Road},
    {"pet", "NAME [METRES] (belongs to the player, has run so far with him, and runs along from the next run on)", &Play::Pet},
    {"egg", "ID METRES (belongs to the player, who has it with him and has carried it so far)", &Play::Egg},
    {"character", "NAME [SKIN] (belongs to the player, who is it from now on)", &Play::Character},
    {"own", "PLACEABLE|CURRENCY|UPGRADE COUNT (so many of it, or levels, are the player's)", &Play::Own},
    {"won", "LEVEL STARS (it is the player's, who has so many for it: with three he counts as no beginner any more)", &Play::Won},
    {"cards", "EXPLOIT... (these are in the player's inventory, and no others)", &Play::Cards},
    {"open", "SCREEN (one that no button leads to yet)", &Play::Open},
    {"treasure", "EXPLOIT (has held that card, which the player is shown)", &Play::Treasure},
    {"learned", "(the player has finished the first lesson: from the next start on he comes to the menu)", &Play::Learned},
    {"rule", "MODIFIER [off] (changes a rule of the run: no_dash)", &Play::Rule},
    {"repeat", "TIMES | WORD WORD... (each in turn, where $ stands)", &Play::Repeat},
    {"again", "(after a repeat)", &Play::Again},
    {"let", "NAME = VALUE", &Play::Let},
    {"expect", "VALUE OP VALUE", &Play::Expect},
    {"print", "VALUE", &Play::Print},
    {"shot", "NAME", &Play::Shot},
    {"film", "NAME SECONDS (ten pictures a second)", &Play::Film},
    {"shots", "NAME (in each language, on each shape of phone)", &Play::Shots},
    {"monkey", "SECONDS [kill (at some moment of them)] (counts its `touches`)", &Play::Monkey},
    {"seek", "VALUE OP VALUE SECONDS (until it is so: tries one button after the other)", &Play::Seek},
    {"background", "", &Play::Background},
    {"foreground", "", &Play::Foreground},
    {"clock", "+TIME|-TIME (90s, 5m, 2h, 1d) | YYYY-MM-DD [HH:MM] (UTC)", &Play::Clock, true},
    {"ads", "reward|fail|slow|silent|broken|offline", &Play::Ads, true},
    {"service", "signin|cloud|update answers|fails|slow|silent", &Play::Service, true},
    {"kill", "", &Play::Kill},
    {"restart", "", &Play::Restart},
    {"device", "WIDTHxHEIGHT[-NOTCH]", &Play::Device, true},
    {"phone", "usual|weak (as slow as phones get that still run the game: 30 pictures a second)", &Play::Phone, true},
    {"language", "en|pl", &Play::Language},
};
}

void PrintLanguage() {
    std::puts("\nA script has one step a line; # begins a comment:");
    for (auto& c : Play::Commands) std::printf("    %s %s\n", c.name, c.usage);
    std::printf("OP is = != < <= > or >=. A VALUE is a number, a word, a name that `let` has set, a field like GameplayManager.Lives or\n"
        "PlayerController.position.y, a sum or difference of these, or one of: %s.\n", ShortNamesOfValues().c_str());
}

bool PlayScript(const PlayOptions& options) {
    Play play(options);
    bool good = false;
    try { play.Run(); good = true; }
    catch (const std::exception& e) {
        std::printf("%s:%d: %s%s\n", options.script.c_str(), play.line, e.what(), play.Turn().empty() ? "" : (" ($ is " + play.Turn() + ")").c_str());
    }
    play.SaveSound();
    return good;
}

bool ReadSeeds(const std::string& text, std::vector<int>& seeds) {
    int first, last;
    if (std::sscanf(text.c_str(), "%d..%d", &first, &last) != 2) return false;
    seeds.resize(size_t(std::max(0, last - first + 1)));
    std::iota(seeds.begin(), seeds.end(), first);
    return true;
}

std::vector<int> SeedsOf(const std::string& script) {
    static const std::string Asks = "# seeds ";
    std::vector<int> seeds;
    std::ifstream file(script);
    for (std::string line; std::getline(file, line);) if (line.starts_with(Asks) && ReadSeeds(line.substr(Asks.size()), seeds)) return seeds;
    return {1};
}
