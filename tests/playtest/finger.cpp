#include "tests/playtest/finger.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"

constexpr float SwipeLength = 0.2f;                       // a part of the screen's height
constexpr int FeelsPerSecond = 60;                        // how often the screen feels where a finger is

void Finger::Drag(Vec2 from, Vec2 to, double seconds, bool lift) {
    int places = std::max(1, RoundHalfEven(seconds * FeelsPerSecond));
    for (int i = 0; i < places; i++) _path.push_back({Lerp(from, to, float(i) / float(places)), true});
    _last = to;
    if (lift) Lift(); else _path.push_back({to, true});
}

void Finger::Lift() { _path.push_back({_last, false}); }

void Finger::Swipe(Vec2 direction) {
    Vec2 middle = Screen::Size() / 2;
    Drag(middle, middle + direction * (SwipeLength * float(Screen::height)), SwipeSeconds);
}

void Finger::Step(double seconds) {
    constexpr double Early = 0.001;                       // of a place, as the sum isn't exact
    for (_due += seconds * FeelsPerSecond; _due > Early && !_path.empty(); _due--) {
        Input::FeedTouch(_id, _path.front().at, _path.front().pressed);
        _path.pop_front();
    }
    if (_path.empty()) _due = 0;                          // the next move begins when it is asked for
}
