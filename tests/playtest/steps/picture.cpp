// Steps that take pictures. Without a folder for them, everything is done except for drawing the pixels.
#include "engine/base/format.h"
#include "engine/draw/draw.h"
#include "engine/frame.h"
#include "engine/ui/check.h"
#include "game/core/LocalizationManager.h"
#include "game/run/GameplayManager.h"
#include "tests/playtest/card.h"
#include "tests/playtest/flashes.h"
#include "tests/playtest/play.h"
#include <filesystem>

namespace {
constexpr double FilmStep = 0.1;                          // seconds between two pictures of a film
constexpr double FlashStep = 1 / 30.;                     // seconds between two pictures that are searched for flashes
constexpr double LayoutTime = 0.05;                       // seconds until a screen is laid out for a new shape
constexpr double EntranceTime = 1;                        // seconds until the entrance of a screen that was rebuilt in another language is over
constexpr std::pair<const char*, const char*> Shapes[] = {{"16-9", "1920x1080"}, {"21-9", "2520x1080-90"}, {"4-3", "1440x1080"}, {"phone", "844x390-47-21@3"}};

void Draw(Play& play, bool pixels) {
    static bool hasPixels = false;                        // of the last picture, from which this one may keep the world
    play.PrepareDrawing();
    const bool rasterised = std::exchange(Card::rasterise, pixels);
    DrawFrame(std::exchange(hasPixels, pixels && !play.options.hitches) != pixels);
    Card::rasterise = rasterised;
}

void SavePicture(Play& play, const std::string& name) {
    const std::string& folder = play.options.shots;
    Draw(play, !folder.empty());
    if (folder.empty()) return;
    std::filesystem::create_directories(folder);
    if (!ReadPicture().SavePng(folder + "/" + name + ".png")) throw StepFailed("no picture could be written to " + folder);
}

void TakePicture(Play& play, const std::string& name) {
    SavePicture(play, name);
    std::string faults;
    for (auto& fault : FindLayoutFaults()) faults += "\n    " + fault;
    if (faults.empty()) return;
    if (play.options.shots.empty()) {
        play.options.shots = PlayOptions().shots;
        SavePicture(play, name);
    }
    throw StepFailed("the picture " + name + " shows faults:" + faults);
}
}

const std::vector<Step> PictureSteps = {
    {"shot", "NAME", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        TakePicture(play, w[0]);
    }},
    {"film", "NAME SECONDS (ten pictures a second)", [](Play& play, Words w) {
        play.Need(w.size() == 2);
        const int pictures = RoundHalfEven(play.Number(w, 1) / FilmStep);
        for (int i = 0; i < pictures; i++) {
            SavePicture(play, w[0] + "-" + Format("{0:D3}", i));   // no check for layout faults: animated objects may leave the screen
            play.Frames(FilmStep);
        }
    }},
    {"flashes", "SECONDS (fails if a quarter of a screen flashes more than three times in a second, which harms sensitive players)", [](Play& play, Words w) {
        FlashMeter meter;
        const double end = play.now + play.Get(w).Number();
        for (double begin = play.now; !play.IsAt(end); play.Frames(FlashStep)) {
            Draw(play, true);
            meter.Add(ReadPicture(), play.now - begin);
        }
        if (meter.Most() > FlashMeter::Safe) throw StepFailed(Format("a quarter of the picture flashes {0} times in a second, {1:F1} seconds after this step began", meter.Most(), meter.MostAt()));
    }},
    {"shots", "NAME (one picture for each language and shape of phone)", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        const std::string device = play.options.device;
        auto& texts = *LocalizationManager::Instance;
        const SystemLanguage before = texts.GetLanguage();
        for (SystemLanguage language : texts.GetSupportedLanguages()) {
            texts.SetLanguage(language);
            if (!GameplayManager::Instance) play.Frames(EntranceTime);   // not during a run, which would continue
            for (auto& [shape, size] : Shapes) {
                play.SetDevice(size);
                play.Frames(LayoutTime);
                TakePicture(play, Format("{0}-{1}-{2}", w[0], CodeOfLanguage(language), shape));
            }
        }
        texts.SetLanguage(before);
        play.SetDevice(device);
        play.Frames(LayoutTime);
    }},
};
