// Turns the press and release of each finger into a swipe or a tap, and publishes it.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include <map>

// A finished gesture, in directions of the screen even if the road is mirrored, published on the event bus. Subscribers to
// GestureEvent get every kind of gesture, after the subscribers to that kind.
struct GestureEvent {
    using Family = GestureEvent;
    Vec2 direction;                                       // one unit up, down, left or right; none: a tap
    double began = 0;                                     // unscaled time
};
struct SwipeUpEvent : GestureEvent {};
struct SwipeDownEvent : GestureEvent {};
struct SwipeRightEvent : GestureEvent {};
struct SwipeLeftEvent : GestureEvent {};
struct TapEvent : GestureEvent {};

class PlayerInputHandler final : public Component {
public:
    void Update() override;                               // in a pause, touches are for the menu, and a swipe only counts if it ends after the countdown
private:
    void DetectSwipeOrTap(Vec2 swipe, double began);      // `swipe` is in pixels, y up
    struct Press {
        double began, setOff;                             // setOff: when it moved after a rest
        Vec2 from;
    };
    std::map<int, Press> presses;                         // by finger
    Vec2 lastWay;
    double lastEnd = 0;                                   // of the last swipe
};
