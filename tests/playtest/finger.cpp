#include "tests/playtest/finger.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"

constexpr float SwipeLength = 0.2f;                       // a part of the screen's height

void Finger::Drag(Vec2 from, Vec2 to, double seconds, bool lift) {
    int frames = std::max(1, RoundHalfEven(seconds * frameRate));
    for (int i = 0; i < frames; i++) _path.push_back({Lerp(from, to, float(i) / float(frames)), true});
    _last = to;
    if (lift) Lift(); else _path.push_back({to, true});
}

void Finger::Lift() { _path.push_back({_last, false}); }

void Finger::Swipe(Vec2 direction) {
    Vec2 middle = Screen::Size() / 2;
    Drag(middle, middle + direction * (SwipeLength * float(Screen::height)), SwipeSeconds);
}

void Finger::Step() {
    if (_path.empty()) return;
    Input::FeedTouch(_id, _path.front().at, _path.front().pressed);
    _path.pop_front();
}
