// A sine wave between 0 and 1, for things that glow or pulse. The phase is in radians, from any clock; things with the same clock
// and speed pulse together.
//
//     icon->color.a = Lerp(0.4f, 1, Swing(Time::time * speed));
#pragma once
#include <cmath>

inline float Swing(double phase) { return float((std::sin(phase) + 1) / 2); }
