#include "tests/playtest/play.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/sound/wave.h"
#include "engine/storage/storage.h"
#include "game/cards/ExploitRevealScreen.h"
#include "game/game.h"
#include "tests/playtest/buttons.h"
#include "tests/playtest/card.h"
#include <chrono>
#include <cstdio>
#include <fstream>
#include <numeric>
#include <thread>

namespace {
constexpr int SoundRate = 44100;
constexpr double LongFrame = 0.008;                       // seconds of work on this computer; a phone needs about twice as long

std::vector<const Step*> AllSteps() {
    std::vector<const Step*> all;
    for (auto* steps : {&PhoneSteps, &ScriptSteps, &TouchSteps, &SetupSteps, &PictureSteps})
        for (auto& step : *steps) all.push_back(&step);
    return all;
}

std::vector<std::string> Split(const std::string& text) {   // quoted words may contain spaces; # starts a comment
    std::vector<std::string> words;
    for (size_t i = 0; (i = text.find_first_not_of(" \t\r", i)) != text.npos && text[i] != '#';) {
        size_t end = text[i] == '"' ? text.find('"', i + 1) + 1 : text.find_first_of(" \t\r", i);
        words.push_back(text.substr(i, end - i));
        if (end == text.npos || end == 0) break;
        i = end;
    }
    return words;
}
}

Play::Play(const PlayOptions& o) : options(o) {
    if (auto before = options.names.find("errors"); before != options.names.end()) _errorsBefore = before->second.Number();
}

void Play::Run() {
    std::ifstream file(options.script);
    if (!file) throw StepFailed("there is no script '" + options.script + "'");
    std::vector<std::string> lines;
    for (std::string text; std::getline(file, text);) lines.push_back(text);

    Input::SetTouchscreen(true);
    SetDataFolder(options.data);
    setenv("XDG_DESKTOP_DIR", options.data.c_str(), 1);   // the folder for a developer's screenshots
    Random::SeedEverything(options.seed);
    Time::utc = options.clock;
    SetUpPhone();
    SetUpGame(App::FindAssets());
    for (line = std::max(1, options.line); line <= int(lines.size()); line++) Do(lines[size_t(line - 1)]);
    EndGame();
}

// ---- reading ----

void Play::Do(const std::string& text) {
    std::vector<std::string> words = Split(text);
    if (words.empty()) return;
    if (!Turn().empty()) for (auto& word : words) if (size_t at = word.find('$'); at != word.npos) word.replace(at, 1, Turn());
    std::vector<std::string_view> names;
    for (const Step* step : AllSteps()) {
        names.push_back(step->name);
        if (words[0] != step->name) continue;
        _step = step;
        if (!started && !step->setsPhoneUp) StartNow();
        return step->act(*this, Words(words).subspan(1));
    }
    throw StepFailed("there is no step '" + words[0] + "'" + DidYouMean(words[0], names));
}

std::string Play::Turn() const {
    for (auto loop = loops.rbegin(); loop != loops.rend(); ++loop) if (!loop->words.empty()) return loop->words.front();
    return "";
}

void Play::Misread() const { throw StepFailed(std::string("expected: ") + _step->name + " " + _step->usage); }

Value Play::Get(Words words) {
    CountErrors();
    return Evaluate(words, options.names);
}

void Play::CountErrors() { options.names["errors"] = _errorsBefore + LogErrorCount(); }

double Play::Number(Words words, size_t i) {
    Need(i < words.size());
    return Get(words.subspan(i, 1)).Number();
}

Play::Comparison Play::Compare(Words words) const {
    for (size_t i = 1; i + 1 < words.size(); i++)
        if (IsComparison(words[i])) return {words.first(i), words.subspan(i + 1), words[i]};
    Misread();
}

void Play::Broken(const Comparison& c, const std::string& when) {
    std::string right = Join(c.right), value = Get(c.right).Text();
    throw StepFailed("expected " + Join(c.left) + " " + c.sign + " " + right + (right == value ? "" : " (" + value + ")") + when + ", found " + Get(c.left).Text());
}

// ---- time ----

void Play::Frame() {
    if (runnerPlays && !RefuseCard() && (runner.modest || !hacker.Step(finger, frame))) Player().Step(finger, frame);
    frame = _frames.Next();
    finger.Step(frame);
    otherFinger.Step(frame);
    if (options.hitches) DrawnFrame(); else RunPicture(frame, false);
    const double before = std::exchange(now, now + frame);
    if (!options.sound.empty()) Listen();
    if (std::floor(before) != std::floor(now)) FinishWriting();   // once a second, as game time runs faster than the disk: a phone would be done
    if (!options.owned.empty() && !Belongings::Now().empty()) {   // the profile is loaded again after a kill
        std::string before = std::exchange(options.owned, "");
        if (!Belongings::Match(before)) throw StepFailed("the player had " + before + " and now has " + Belongings::Now());
    }
    belongings.Note();
}

// The simulated player discards cards from treasures, as they could change the rules of its run.
bool Play::RefuseCard() {
    if (!FindLive<ExploitRevealScreen>()) return false;
    TapWhenReady(finger, "discardButton");
    return true;
}

// Runs a frame at a phone's frame rate, and prints it when a phone would take too long for it.
void Play::DrawnFrame() {
    using Clock = std::chrono::steady_clock;
    static auto next = Clock::now();
    std::this_thread::sleep_until(next);
    const auto start = Clock::now();
    next = start + std::chrono::microseconds(RoundHalfEven(1e6 * frame));
    const double before = ThreadTime(), driverBefore = Card::time;
    RunPicture(frame);
    const double driver = Card::time - driverBefore, own = ThreadTime() - before - driver;
    if (own + driver < LongFrame) return;
    std::printf("line %d, scene %s, screen %s: %.1f ms of own work, %.1f ms of the graphics driver; %.0f MB of pictures\n", line, World::SceneName().c_str(),
                Get("screen").Text().c_str(), own * 1000, driver * 1000, double(Card::pictures) / (1 << 20));
}

void Play::PrepareDrawing() {
    if (!options.hitches) setenv("LP_NUM_THREADS", "0", 0);   // the threads of Mesa's software rasteriser sometimes write to freed memory
    if (!App::IsOpen() && !App::Open({.width = Screen::width, .height = Screen::height, .window = false, .safeArea = Screen::safeArea})) throw StepFailed("no picture can be drawn here");
}

void Play::Listen() {
    std::vector<float> heard(2 * size_t(now * SoundRate) - _heard.size());
    RecordSound(heard, SoundRate);
    for (float s : heard) _heard.push_back(int16_t(s * 32767));
}

void Play::SaveSound() const {
    if (!options.sound.empty() && !WriteWave(options.sound, {SoundRate, _heard})) std::printf("%s can't be written\n", options.sound.c_str());
}

// ---- for the program ----

void PrintLanguage() {
    std::puts("\nA script has one step per line, and # starts a comment. The steps:");
    for (const Step* step : AllSteps()) std::printf("    %s %s\n", step->name, step->usage);
    std::printf("OP is = != < <= > or >=. A VALUE is a number, a word, a name set by `let`, a field like GameplayManager.Lives or\n"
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
