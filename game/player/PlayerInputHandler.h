// Turns the press and release of one finger into a swipe or a tap, and publishes it.
#pragma once
#include "engine/base/math.h"

// What the finger did: published on the event bus, one for each finished gesture.
struct SwipeUpEvent {};
struct SwipeDownEvent {};
struct SwipeRightEvent {};
struct SwipeLeftEvent {};
struct TapEvent {};

class PlayerInputHandler {
public:
    void Poll();                                          // once per frame; what happens in other frames is not seen
private:
    void DetectSwipeOrTap(Vec2 end) const;
    Vec2 swipeStart;                                      // in pixels, y up
    bool swipeActive = false;
    double swipeStartTime = 0;
};
