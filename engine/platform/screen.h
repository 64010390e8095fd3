// The area in which the game is drawn. Updated by the application; without a window it has the requested size.
#pragma once
#include "engine/base/math.h"

struct Screen {
    static inline int width = 1920, height = 1080;        // in pixels
    static inline Rect safeArea{0, 0, 1920, 1080};        // free of notches and rounded corners; y up
    static constexpr float PointsPerInch = 160;           // a point looks the same on all phones, however many pixels it has
    static inline float dpi = PointsPerInch;
    static inline int refreshRate = 60;                   // pictures per second
    static float Aspect() { return float(width) / float(std::max(1, height)); }
    static float PixelsPerPoint() { return dpi / PointsPerInch; }
    static Vec2 Size() { return {float(width), float(height)}; }
};
