// Steps that touch the screen, and simulated players.
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/ui/ScreenNames.h"
#include "tests/playtest/buttons.h"
#include "tests/playtest/play.h"

namespace {
constexpr float FairWarning = 0.8f;                       // minimum seconds from seeing a danger to the last move that avoids it
constexpr int OtherTouches = 3;                           // touches outside of buttons, each as likely as a tap on one button
constexpr double LongestRest = 3;                         // seconds for which a second finger rests on the glass
constexpr float SecondsToLook = 0.67f;                    // until a screen has come in and the next button is chosen

Vec2 Place(Play& play, Words w, size_t i) { return {float(play.Number(w, i)), float(play.Number(w, i + 1))}; }

bool TakesKill(Words& w) {                                // removes the last word if it is `kill`
    const bool dies = w.size() > 1 && w.back() == "kill";
    if (dies) w = w.first(w.size() - 1);
    return dies;
}

void Survive(Play& play, double seconds) {
    Runner& runner = play.Player();
    play.runnerPlays = runner.measures = true;
    runner.shortest = {};
    const int lost = RunSessionManager::Instance->TotalLivesLost;
    for (const double start = play.now; !play.IsAt(start + seconds);) {
        auto& run = *GameplayManager::Instance;
        const float speed = run.GlobalMoveSpeed();        // read before the frame, as a hit slows the run down
        play.Frame();
        if (RunSessionManager::Instance->TotalLivesLost == lost && !run.lives.IsCaught()) continue;
        throw StepFailed(Format("the player was hurt after {0:F1} seconds, on {1}, at {2:F1} units a second", play.now - start,
                                play.Get("segment").Text(), speed));
    }
    runner.measures = false;
    auto& warning = runner.shortest;
    if (warning.seconds < FairWarning)
        throw StepFailed(Format("{0} on {1} left {2:F2} seconds to see it and move, at {3:F1} units a second", warning.threat, warning.place, warning.seconds, warning.speed));
}

// Touches the screen at random, mostly buttons. Sometimes a second finger does so, too, or rests. Meanwhile the game goes to the
// background, the clock changes, and services fail.
void PlayLikeMonkey(Play& play, Words w) {
    static const std::vector<std::string> mishaps[] = {
        {"background", "foreground"}, {"key Escape"}, {"clock +3h"}, {"clock -1d"}, {"ads reward"}, {"ads fail"}, {"ads slow"}, {"ads silent"}, {"ads broken"},
        {"ads offline"}, {"service cloud slow"}, {"service cloud answers"}, {"device 1440x1080"}, {"device 2520x1080-90"}, {"device 844x390-47-21@3"}, {"device 1920x1080"}};
    SeededRandom dice(play.options.seed + play.line * 1000 + Time::frameCount);
    auto somewhere = [&] { return Vec2{float(dice.Next()), float(dice.Next())} * Screen::Size(); };
    auto touch = [&](Finger& finger) {
        auto buttons = ButtonsInReach();
        const int choice = dice.Next(int(buttons.size()) + OtherTouches);
        if (choice < int(buttons.size())) finger.Tap(buttons[size_t(choice)].middle);
        else if (dice.Next(2) == 0) finger.Tap(somewhere());
        else {
            const Vec2 from = somewhere(), to = somewhere();   // one after the other, as compilers differ in the order of arguments
            finger.Drag(from, to, dice.Next() * 0.4);
        }
        play.options.names["touches"] = play.options.names["touches"].Number() + 1;
    };
    auto rest = [&](Finger& finger) {
        const Vec2 at = somewhere();
        finger.Drag(at, at, dice.Next() * LongestRest);
    };
    const bool dies = TakesKill(w);
    const double seconds = play.Get(w).Number();
    for (const double end = play.now + (dies ? seconds * dice.Next() : seconds); !play.IsAt(end);) {
        if (!play.finger.Busy() && dice.Next(4) == 0) touch(play.finger);
        if (!play.otherFinger.Busy() && dice.Next(60) == 0) {
            if (dice.Next(2) == 0) touch(play.otherFinger); else rest(play.otherFinger);
        }
        if (dice.Next(600) == 0) for (auto& step : mishaps[dice.Next(int(std::size(mishaps)))]) play.Do(step);
        play.Frame();
        if (!play.belongings.Loss().empty()) throw StepFailed(play.belongings.Loss());
    }
    if (dies) play.Kill();
    play.Finish();
}

// Looks for a way to the goal by always tapping the button that was tried least.
void Seek(Play& play, const Play::Comparison& goal, double seconds) {
    std::map<std::string, int> tried;
    auto listTried = [&] {
        std::string all;
        for (auto& [name, times] : tried) all += " " + name + " " + std::to_string(times);
        return all.empty() ? " none" : all;
    };
    Finger& finger = play.finger;
    Rest rest;
    for (const double end = play.now + seconds; finger.Busy() || !play.Holds(goal);) {   // the last tap may lead away again
        if (play.IsAt(end)) play.Broken(goal, " after these buttons:" + listTried());
        const std::string screen = play.Get("screen").Text();
        const bool plays = screen == ScreenNames::MicroGame || screen == ScreenNames::Tutorial || screen == ScreenNames::HUD;
        if (!(plays && play.hacker.Step(finger, play.frame)) && !finger.Busy() && rest.Pass(float(play.frame))) {
            auto all = ButtonsInReach();
            all.push_back({"nothing", Screen::Size() / 2});   // for "tap to open"
            auto next = std::ranges::min_element(all, {}, [&](auto& b) { return tried[screen + "/" + b.name]; });
            tried[screen + "/" + next->name]++;
            finger.Tap(next->middle);
            rest.Begin(SecondsToLook);
        }
        play.Frame();
    }
}
}

const std::vector<Step> TouchSteps = {
    {"tap", "BUTTON | PARENT/BUTTON | X Y [kill] (kill: also kills the game, a few frames before or after the tap counts)", [](Play& play, Words w) {
        const bool dies = TakesKill(w);
        play.Need(w.size() == 1 || w.size() == 2);
        play.finger.Tap(w.size() == 1 ? FindButton(Unquoted(w[0])) : Place(play, w, 0));
        if (!dies) return play.Finish();
        for (int i = (play.options.seed + play.line) % 12; i > 0; i--) play.Frame();   // another frame for each seed
        play.Kill();
    }},
    {"drag", "X Y X Y SECONDS [hold] (hold: the finger stays down)", [](Play& play, Words w) {
        play.Need(w.size() == 5 || (w.size() == 6 && w[5] == "hold"));
        play.finger.Drag(Place(play, w, 0), Place(play, w, 2), play.Number(w, 4), w.size() == 5);
        play.Finish();
    }},
    {"other", "STEP (makes the touches of that step with a second finger)", [](Play& play, Words w) {
        std::string step;
        for (auto& word : w) step += word + " ";
        std::swap(play.finger, play.otherFinger);
        play.Do(step);
        std::swap(play.finger, play.otherFinger);
    }},
    {"slip", "BUTTON DX DY SECONDS (a tap during which the finger slides)", [](Play& play, Words w) {
        play.Need(w.size() == 4);
        const Vec2 at = FindButton(Unquoted(w[0]));
        play.finger.Drag(at, at + Place(play, w, 1), play.Number(w, 3));
        play.Finish();
    }},
    {"lift", "(after a drag with hold)", [](Play& play, Words w) {
        play.Need(w.empty());
        play.finger.Lift();
        play.Finish();
    }},
    {"swipe", "up|down|left|right [stalled] (stalled: the phone hangs meanwhile, and one frame gets the whole swipe)", [](Play& play, Words w) {
        static const std::map<std::string, Vec2, std::less<>> ways = {{"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}};
        const bool stalled = w.size() == 2 && w[1] == "stalled";
        play.Need((w.size() == 1 || stalled) && ways.count(w[0]));
        play.finger.Swipe(ways.at(w[0]));
        if (stalled) play.finger.Step(1);
        if (stalled) play.Frame();
        play.Finish();
    }},
    {"key", "NAME", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        for (bool pressed : {true, false}) { Input::FeedKey(w[0], pressed); play.Frame(); }
    }},

    // ---- simulated players ----
    {"runner", "on|off|slips|modest (a simulated player. slips: reacts and errs like a person; modest: avoids coins and ignores hacks)", [](Play& play, Words w) {
        play.Need(w.size() == 1 && (w[0] == "on" || w[0] == "off" || w[0] == "slips" || w[0] == "modest"));
        play.runnerPlays = w[0] != "off";
        play.runner.modest = w[0] == "modest";
        play.person.reset();
        if (w[0] == "slips") play.person.emplace(QuickSkill, play.options.seed);
    }},
    {"survive", "SECONDS (the simulated player must stay unhurt, and see every danger in time)", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        Survive(play, play.Number(w, 0));
    }},
    {"monkey", "SECONDS [kill] (random touches, counted in `touches`, and phone events. kill: kills the game at a random moment)", PlayLikeMonkey},
    {"seek", "VALUE OP VALUE SECONDS (taps one button after another until the comparison holds)", [](Play& play, Words w) {
        play.Need(w.size() >= 4);
        Seek(play, play.Compare(w.first(w.size() - 1)), play.Number(w, w.size() - 1));
    }},
};
