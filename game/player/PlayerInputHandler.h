// Turns the press and release of each finger into a swipe or a tap, and publishes it.
#pragma once
#include "engine/scene/component.h"
#include "game/player/FingerTrail.h"
#include <vector>

struct Touch;

// A finished gesture, in directions of the screen even if the road is mirrored, published on the event bus. Subscribers to
// GestureEvent get every kind of gesture, after the subscribers to that kind.
struct GestureEvent {
    using Family = GestureEvent;
    Vec2 direction;                                       // one unit up, down, left or right; none: a tap
    double began = 0;                                     // unscaled time. The swipe of a finger that has rested begins when it sets off
};
struct SwipeUpEvent : GestureEvent {};
struct SwipeDownEvent : GestureEvent {};
struct SwipeRightEvent : GestureEvent {};
struct SwipeLeftEvent : GestureEvent {};
struct TapEvent : GestureEvent {};

class PlayerInputHandler final : public Component {
public:
    static constexpr float MinSwipeDistance = 50;         // pixels; less is a tap
    static constexpr double MaxSwipeDuration = 1;         // seconds; longer ones are ignored
    void Update() override;                               // in a pause, touches are for the menu, and a swipe only counts if it ends after the countdown
private:
    FingerTrail& TrailOf(const Touch& touch);
    void DetectSwipeOrTap(Vec2 swipe, double began);      // `swipe` is in pixels, y up
    std::vector<FingerTrail> _trails;                     // one for each finger that is down
    GestureEvent _lastSwipe;
    double _lastSwipeEnd = 0;
    double _stoppedAt = Infinity;                         // the moment from which time stands still; Infinity while it goes on
};
