// The area in which the game is drawn. Updated by the application; without a window it has the requested size.
#pragma once
#include "engine/base/math.h"

struct Screen {
    static inline int width = 1920, height = 1080;        // in pixels
    static inline Rect safeArea{0, 0, 1920, 1080};        // free of notches and rounded corners; y up
    static inline float dpi = 160;
    static inline int refreshRate = 60;                   // pictures per second
    static float Aspect() { return float(width) / float(std::max(1, height)); }
    static Vec2 Size() { return {float(width), float(height)}; }
};
