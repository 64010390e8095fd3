#include "game/player/PlayerInputHandler.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/ui/pointer.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include <algorithm>
#include <functional>

static constexpr double MaxSwipeDuration = 1;             // seconds; longer ones are ignored
static constexpr double RestTime = 0.3;                   // a finger that has hardly moved for so many seconds rests
static constexpr double SwipeOfTwo = 0.1;                 // two fingers that come down and leave within so many seconds make one swipe

COMPONENT(PlayerInputHandler)

void PlayerInputHandler::Update() {
    IRun* run = IRun::Current();
    const bool isPaused = run && run->State == GameplayState::Paused;
    if (isPaused && !run->IsResuming) return _presses.clear();
    if (Time::timeScale > 0) _stoppedAt = Infinity;
    else _stoppedAt = std::min(_stoppedAt, Time::unscaledTime);
    for (const Touch& touch : Input::Touches()) {         // a long frame may hold several gestures
        Press& press = PressOf(touch);
        Follow(press, touch.position);
        if (touch.up && !touch.lost && !isPaused) Finish(press, touch);
    }
    auto isDown = [](const Press& press) { return std::ranges::any_of(Input::Touches(), [&](auto& t) { return t.id == press.finger && !t.up; }); };
    std::erase_if(_presses, std::not_fn(isDown));
}

PlayerInputHandler::Press& PlayerInputHandler::PressOf(const Touch& touch) {
    auto press = std::ranges::find(_presses, touch.id, &Press::finger);
    if (press != _presses.end() && !touch.down) return *press;
    if (press == _presses.end()) press = _presses.emplace(press);
    const double now = Time::unscaledTime, began = touch.down ? now : OnMenu;
    const Vec2 at = touch.down ? touch.start : touch.position;
    return *press = {touch.id, began, began, at, at, now};
}

// Whether a gesture that began then still counts. Where time stands still, a lesson or a hack waits for the player.
bool PlayerInputHandler::IsInTime(double began) const { return began >= 0 && (began >= _stoppedAt || Time::unscaledTime - began <= MaxSwipeDuration); }

// People wait for an obstacle with the thumb on the glass: their swipe begins when it sets off. Where it then comes to rest, the next
// one begins, but not before this one is too old to count: it hasn't been lifted yet.
void PlayerInputHandler::Follow(Press& press, Vec2 position) const {
    const double now = Time::unscaledTime;
    if (Length(position - press.lies) > std::min(Pointers::DragDistance(), MinSwipeDistance)) {   // thumbs drift
        press.lies = position;
        press.liesSince = now;
    }
    const bool hasSwiped = Length(position - press.from) >= MinSwipeDistance && IsInTime(press.setOff);
    if (now - press.liesSince <= RestTime || hasSwiped) return;
    press.from = press.lies;
    press.setOff = now;
}

void PlayerInputHandler::Finish(const Press& press, const Touch& touch) {
    Vec2 way = touch.position - press.from;
    double began = press.setOff;
    if (Length(way) < MinSwipeDistance) {                 // a tap, or a swipe with a stop on the way
        began = press.began;
        if (Time::unscaledTime - began <= MaxSwipeDuration) way = touch.position - touch.start;
    }
    if (IsInTime(began)) DetectSwipeOrTap(way, began);
}

void PlayerInputHandler::DetectSwipeOrTap(Vec2 swipe, double began) {
    EventBus& bus = EventBus::Instance();
    if (Length(swipe) < MinSwipeDistance) return bus.Publish(TapEvent{{{}, began}});
    const bool isUpright = std::abs(swipe.x) <= std::abs(swipe.y);
    const GestureEvent gesture{isUpright ? Vec2{0, swipe.y > 0 ? 1.f : -1.f} : Vec2{swipe.x > 0 ? 1.f : -1.f, 0}, began};

    const double now = Time::unscaledTime, lastEnd = std::exchange(_lastSwipeEnd, now);
    const GestureEvent last = std::exchange(_lastSwipe, gesture);
    const bool cameTogether = began < lastEnd && std::abs(began - last.began) < SwipeOfTwo;
    if (cameTogether && now - lastEnd < SwipeOfTwo && gesture.direction == last.direction) return;

    if (isUpright) return swipe.y > 0 ? bus.Publish(SwipeUpEvent{gesture}) : bus.Publish(SwipeDownEvent{gesture});
    return swipe.x > 0 ? bus.Publish(SwipeRightEvent{gesture}) : bus.Publish(SwipeLeftEvent{gesture});
}
