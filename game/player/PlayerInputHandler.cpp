#include "game/player/PlayerInputHandler.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"

static constexpr float MinSwipeDistance = 50;             // pixels; less is a tap
static constexpr double MaxSwipeDuration = 1;             // seconds; longer ones are ignored
static constexpr double RestTime = 0.3;                   // seconds; the swipe of a finger that has rested begins when it sets off
static constexpr double SwipeOfTwo = 0.1;                 // seconds; two fingers that are lifted as close together made one swipe

COMPONENT(PlayerInputHandler)

void PlayerInputHandler::Update() {
    IRun* run = IRun::Current();
    const bool isPaused = run && run->State == GameplayState::Paused;
    if (isPaused && !run->IsResuming) return presses.clear();
    const double now = Time::unscaledTime;
    for (const Touch& touch : Input::Touches()) {         // a long frame may hold several gestures
        if (touch.down) presses[touch.id] = {now, now, touch.start};
        const auto found = presses.find(touch.id);
        if (found == presses.end()) continue;
        Press& press = found->second;
        const bool isStill = Length(touch.position - press.from) < MinSwipeDistance;
        if (!touch.up && isStill && now - press.setOff > RestTime) press = {press.began, now, touch.position};
        if (!touch.up) continue;
        const double since = isStill ? press.began : press.setOff;
        const Vec2 way = touch.position - press.from;
        presses.erase(found);
        const bool hasTime = Time::timeScale == 0;        // a tip or a hack waits for the player
        if (!isPaused && (hasTime || now - since <= MaxSwipeDuration)) DetectSwipeOrTap(way, since);
    }
}

void PlayerInputHandler::DetectSwipeOrTap(Vec2 swipe, double began) {
    EventBus& bus = EventBus::Instance();
    if (Length(swipe) < MinSwipeDistance) return bus.Publish(TapEvent{{{}, began}});
    const bool isUpright = std::abs(swipe.x) <= std::abs(swipe.y);
    const GestureEvent gesture{isUpright ? Vec2{0, swipe.y > 0 ? 1.f : -1.f} : Vec2{swipe.x > 0 ? 1.f : -1.f, 0}, began};
    const bool isSame = gesture.direction == lastWay && began < lastEnd && Time::unscaledTime - lastEnd < SwipeOfTwo;
    lastWay = gesture.direction;
    lastEnd = Time::unscaledTime;
    if (isSame) return;
    if (isUpright) return swipe.y > 0 ? bus.Publish(SwipeUpEvent{gesture}) : bus.Publish(SwipeDownEvent{gesture});
    return swipe.x > 0 ? bus.Publish(SwipeRightEvent{gesture}) : bus.Publish(SwipeLeftEvent{gesture});
}
