// Steps that start and end the game, and simulate the phone and its services.
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "engine/platform/device.h"
#include "engine/scene/world.h"
#include "game/ads/LocalAdsService.h"
#include "game/core/LocalAppUpdateService.h"
#include "game/core/LocalGamesService.h"
#include "game/core/LocalizationManager.h"
#include "game/debug/tools.h"
#include "game/game.h"
#include "tests/playtest/card.h"
#include "tests/playtest/play.h"
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <malloc.h>
#include <unistd.h>

namespace {
constexpr const char* WeakFrames = "30";

const std::map<std::string, const char*> Scenes = {{"boot", "Preloader"}, {"menu", "MainMenu"}, {"sandbox", "Sandbox"}, {"run", "Gameplay"}};
const std::map<std::string, LocalAdsService::Mood> AdMoods = {
    {"reward", LocalAdsService::Ready}, {"fail", LocalAdsService::Fail}, {"slow", LocalAdsService::Slow}, {"silent", LocalAdsService::Silent},
    {"broken", LocalAdsService::Broken}, {"offline", LocalAdsService::Ready}};
const std::map<std::string, std::pair<ServiceMood, float>> Moods = {   // with the seconds before an answer
    {"answers", {ServiceMood::Answers, 0.f}}, {"fails", {ServiceMood::Fails, 0.2f}}, {"slow", {ServiceMood::Answers, 4.f}}, {"silent", {ServiceMood::Silent, 0.f}}};

// The driver keeps textures in this computer's memory. On some computers the first use of that takes longer than loading the texture.
void TouchMemory() {
    constexpr int Block = 16 << 20, Blocks = 20;
    mallopt(M_MMAP_THRESHOLD, 2 * Block);                 // the highest possible
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    void* blocks[Blocks];
    for (void*& b : blocks) b = std::memset(std::malloc(Block), 1, Block);
    for (void* b : blocks) std::free(b);
}

void SetMoods(Play& play) {
    auto& services = play.options.services;
    LocalGamesService* games = FindFirst<LocalGamesService>();
    LocalAppUpdateService* store = FindFirst<LocalAppUpdateService>();
    std::tie(games->signInMood, games->signInDelay) = Moods.at(services["signin"]);
    std::tie(games->mood, games->delay) = Moods.at(services["cloud"]);
    std::tie(store->mood, store->delay) = Moods.at(services["update"]);
}

void SetAds(const std::string& how) {
    LocalAdsService::mood = AdMoods.at(how);
    Device::CurrentNetwork = how == "offline" ? +[] { return Network::None; } : +[] { return Network::Local; };
}
}

void Play::SetUpPhone() {
    SetDevice(options.device);
    SetFrames();
    SetAds(options.ads);
    if (options.phone == "strong") Device::maxTextureSize = 16384;   // just enough for the High tier
    if (options.phone != "weak") return;
    Device::memory = 1500;
    Device::processors = 4;
    Device::graphicsMemory = 400;
    Device::shaderLevel = 35;
    Device::maxTextureSize = 4096;
}

void Play::SetFrames() {
    const char* usual = options.phone == "weak" ? WeakFrames : FrameTimes::Usual;
    _frames = FrameTimes(options.frames.empty() ? usual : options.frames, options.seed);
}

void Play::SetDevice(const std::string& size) {
    int width = 0, height = 0, notch = 0, bar = 0, density = 1, end = 0;
    auto read = [&](const char* what, int& value) {       // if it comes next
        int length = 0;
        if (std::sscanf(size.c_str() + end, what, &value, &length) == 1) end += length;
    };
    read("%d%n", width);
    read("x%d%n", height);
    read("-%d%n", notch);
    read("-%d%n", bar);
    read("@%d%n", density);
    if (end != int(size.size()) || width < 1 || height < 1 || density < 1 || density > 4 || width > 8192 / density || height > 8192 / density
        || notch < 0 || notch > width / 4 || bar < 0 || bar > height / 4)
        throw StepFailed("a device has a width and a height, and perhaps a notch, a home bar and a density, like 1920x1080, 2520x1080-90 or 844x390-47-21@3, not '" + size + "'");
    options.device = size;
    Screen::dpi = Screen::PointsPerInch * float(density);
    for (int* length : {&width, &height, &notch, &bar}) *length *= density;
    App::Resize(width, height, Rect{float(notch), float(bar), float(width - 2 * notch), float(height - bar)});   // the notch may be on either side
}

void Play::StartNow() {
    started = true;
    if (options.developer) AddDeveloperTools();
    if (options.hitches) {
        TouchMemory();
        PrepareDrawing();
        Card::rasterise = false;
    }
    if (options.start == "boot") StartGame(); else StartGameIn(Scenes.at(options.start));
    SetMoods(*this);
    Frame();
}

void Play::Kill() {
    belongings.Note();                                    // includes the changes of the last step
    options.owned = belongings.Lately();
    GoOnInNewProcess();
}

void Play::GoOnInNewProcess() {
    SaveSound();
    std::vector<std::string> words = {"playtest", options.script, "--shots", options.shots, "--data", options.data,
        "--device", options.device, "--ads", options.ads, "--start", options.start, "--seed", std::to_string(options.seed), "--clock", std::to_string(Time::utc),
        "--line", std::to_string(line + 1)};
    if (options.developer) words.push_back("--developer");
    if (options.hitches) words.push_back("--hitches");
    words.insert(words.end(), {"--phone", options.phone, "--frames", options.frames});
    if (!options.owned.empty()) words.insert(words.end(), {"--owned", options.owned});
    for (auto& [name, mood] : options.services) words.insert(words.end(), {"--service", name, mood});
    CountErrors();
    for (auto& [name, value] : options.names) words.insert(words.end(), {"--let", name, value.IsWord() ? '"' + value.Text() + '"' : value.Text()});
    std::vector<char*> list;
    for (auto& w : words) list.push_back(w.data());
    list.push_back(nullptr);
    std::fflush(nullptr);
    execv("/proc/self/exe", list.data());
    throw StepFailed("no new process could be started");
}

const std::vector<Step> PhoneSteps = {
    {"start", "boot|menu|run|sandbox [developer] (first step, or first after a restart or kill; default: run. developer: with the developer's tools, which sandbox needs)", [](Play& play, Words w) {
        play.Need(!w.empty() && Scenes.count(w[0]) && (w.size() == 1 || (w.size() == 2 && w[1] == "developer")));
        if (play.started) throw StepFailed("the game goes on already: it starts with the first step, or right after a restart");
        play.options.start = w[0];
        play.options.developer = w.size() == 2;
        play.StartNow();
    }, true},
    {"restart", "(closes the game and starts it again)", [](Play& play, Words) {
        EndGame();
        play.GoOnInNewProcess();
    }},
    {"kill", "(ends the game without a warning and starts it again. Nothing older than two seconds may be lost)", [](Play& play, Words) { play.Kill(); }},
    {"background", "(the phone puts the game into the background)", [](Play&, Words) {
        FocusGame(false);
        PutGameAside(true);
    }},
    {"foreground", "(and brings it back)", [](Play&, Words) {
        PutGameAside(false);
        FocusGame(true);
    }},

    // ---- the device ----
    {"phone", "strong|usual|weak (weak: the slowest phone that can run the game, with 30 frames a second)", [](Play& play, Words w) {
        play.Need(w.size() == 1 && (w[0] == "strong" || w[0] == "usual" || w[0] == "weak"));
        if (play.started) throw StepFailed("the phone is chosen before the game starts");
        play.options.phone = w[0];
        play.SetUpPhone();
    }, true},
    {"frames", FrameTimes::Usage, [](Play& play, Words w) {
        play.options.frames = Join(w);
        play.SetFrames();
    }, true},
    {"device", "WIDTHxHEIGHT[-NOTCH[-HOMEBAR]][@DENSITY] (in points, of DENSITY pixels each)", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        play.SetDevice(w[0]);
    }, true},
    {"language", "CODE (en, pl)", [](Play& play, Words w) {
        auto& texts = *LocalizationManager::Instance;
        play.Need(w.size() == 1 && std::ranges::count(texts.GetSupportedLanguages(), LanguageOfCode(w[0])));
        texts.SetLanguage(LanguageOfCode(w[0]));
    }},
    {"clock", "+TIME|-TIME (90s, 5m, 2h, 1d) | YYYY-MM-DD [HH:MM] (UTC)", [](Play& play, Words w) {
        play.Need(w.size() == 1 || w.size() == 2);
        if (w[0][0] == '+' || w[0][0] == '-') {
            static const std::map<std::string, double> units = {{"s", 1}, {"m", 60}, {"h", 3600}, {"d", 86400}};
            char* unit;
            double count = std::strtod(w[0].c_str(), &unit);
            play.Need(w.size() == 1 && units.count(unit));
            Time::utc += count * units.at(unit);
            return;
        }
        std::tm date{};
        const std::string text = Join(w);
        const char* end = strptime(text.c_str(), w.size() == 1 ? "%Y-%m-%d" : "%Y-%m-%d %H:%M", &date);
        play.Need(end && !*end);
        Time::utc = double(timegm(&date));
    }, true},

    // ---- services ----
    {"ads", "reward|fail|slow|silent|broken|offline", [](Play& play, Words w) {
        play.Need(w.size() == 1 && AdMoods.count(w[0]));
        SetAds(play.options.ads = w[0]);
    }, true},
    {"service", "signin|cloud|update answers|fails|slow|silent", [](Play& play, Words w) {
        play.Need(w.size() == 2 && play.options.services.count(w[0]) && Moods.count(w[1]));
        play.options.services[w[0]] = w[1];
        if (play.started) SetMoods(play);
    }, true},
};
