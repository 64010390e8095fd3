// Opens a developer's tool by taps in one corner of the screen. To be polled once per frame.
#pragma once
#include "engine/base/align.h"

class CornerTaps {
public:
    explicit CornerTaps(Align corner) : _corner(corner) {}
    // Returns true on the last of `needed` taps that are at most resetTime seconds apart. zoneSize is the size of the corner, as a
    // part of the screen.
    bool Done(float zoneSize, int needed, float resetTime);
private:
    Align _corner;
    int _tapCount = 0;
    double _lastTapTime = 0;                              // a time of the real clock
};
