// The hidden way to a developer's tool: taps in one corner of the screen. One asks it once a frame.
#pragma once
#include "engine/base/align.h"

class CornerTaps {
public:
    explicit CornerTaps(Align corner) : _corner(corner) {}
    // True with the last of `needed` taps, which are at most resetTime seconds apart. zoneSize: of the corner, in parts of the screen.
    bool Done(float zoneSize, int needed, float resetTime);
private:
    Align _corner;
    int _tapCount = 0;
    double _lastTapTime = 0;                              // real time
};
