// Turns the press and release of each finger into a swipe or a tap, and publishes it.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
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
    void Update() override;                               // in a pause, touches are for the menu, and a swipe only counts if it ends after the countdown
private:
    struct Press {
        int finger;
        double began, setOff;                             // setOff: when it rested last. OnMenu: it hasn't rested since the pause menu has closed
        Vec2 from;                                        // where it rested last
        Vec2 lies;                                        // where it has hardly moved since `liesSince`
        double liesSince;
    };
    static constexpr double OnMenu = -1;
    Press& PressOf(const Touch& touch);
    void Follow(Press& press, Vec2 position) const;
    bool IsInTime(double began) const;
    void Finish(const Press& press, const Touch& touch);
    void DetectSwipeOrTap(Vec2 swipe, double began);      // `swipe` is in pixels, y up
    std::vector<Press> _presses;                          // of the fingers that are down
    GestureEvent _lastSwipe;
    double _lastSwipeEnd = 0;
    double _stoppedAt = Infinity;                         // when time began to stand still, if it does
};
