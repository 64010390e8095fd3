#include "game/player/PlayerInputHandler.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include <algorithm>
#include <functional>

static constexpr double SwipeOfTwo = 0.1;                 // two fingers that come down and leave within so many seconds make one swipe

COMPONENT(PlayerInputHandler)

void PlayerInputHandler::Update() {
    IRun* run = IRun::Current();
    const bool isPaused = run && run->State == GameplayState::Paused;
    if (isPaused && !run->IsResuming) return _trails.clear();
    if (Time::timeScale > 0) _stoppedAt = Infinity;
    else _stoppedAt = std::min(_stoppedAt, Time::unscaledTime);
    // What began earlier doesn't count any more. But where time stands still, a lesson or a hack waits for the player.
    const double oldest = std::min(_stoppedAt, Time::unscaledTime - MaxSwipeDuration);
    for (const Touch& touch : Input::Touches()) {         // a long frame may hold several gestures
        FingerTrail& trail = TrailOf(touch);
        trail.Follow(touch.position, oldest);
        if (!touch.up || touch.lost || isPaused) continue;
        const auto [way, began] = trail.Lift(touch);
        if (began >= oldest) DetectSwipeOrTap(way, began);
    }
    auto isDown = [](const FingerTrail& trail) { return std::ranges::any_of(Input::Touches(), [&](auto& t) { return t.id == trail.Finger() && !t.up; }); };
    std::erase_if(_trails, std::not_fn(isDown));
}

FingerTrail& PlayerInputHandler::TrailOf(const Touch& touch) {
    auto trail = std::ranges::find(_trails, touch.id, &FingerTrail::Finger);
    if (trail == _trails.end()) return _trails.emplace_back(touch);
    if (touch.down) *trail = FingerTrail(touch);
    return *trail;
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
