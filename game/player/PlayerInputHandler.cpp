#include "game/player/PlayerInputHandler.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"

static constexpr float MinSwipeDistance = 50;             // pixels; less is a tap
static constexpr double MaxSwipeDuration = 1;             // seconds; longer ones are ignored

COMPONENT(PlayerInputHandler)

void PlayerInputHandler::Update() {
    IRun* run = IRun::Current();
    const bool isPaused = run && run->State == GameplayState::Paused, isMenuOpen = isPaused && !run->IsResuming;
    if (isMenuOpen || Time::unscaledTime - swipeStartTime > MaxSwipeDuration) swipeActive = false;
    if (isMenuOpen) return;
    for (const Touch& touch : Input::Touches()) {         // a long frame may hold several gestures
        if (!touch.leads) continue;
        if (touch.down) {
            swipeStartTime = Time::unscaledTime;
            swipeActive = true;
        }
        if (touch.up && std::exchange(swipeActive, false) && !isPaused) DetectSwipeOrTap(touch.position - touch.start);
    }
}

void PlayerInputHandler::DetectSwipeOrTap(Vec2 swipe) const {
    EventBus& bus = EventBus::Instance();
    if (Length(swipe) < MinSwipeDistance) return bus.Publish(TapEvent{{{}, swipeStartTime}});
    if (std::abs(swipe.x) <= std::abs(swipe.y)) {
        return swipe.y > 0 ? bus.Publish(SwipeUpEvent{{{0, 1}, swipeStartTime}}) : bus.Publish(SwipeDownEvent{{{0, -1}, swipeStartTime}});
    }
    return swipe.x > 0 ? bus.Publish(SwipeRightEvent{{{1, 0}, swipeStartTime}}) : bus.Publish(SwipeLeftEvent{{{-1, 0}, swipeStartTime}});
}
