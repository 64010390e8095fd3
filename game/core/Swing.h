// 0 to 1 and back, softly and for ever: what glows, breathes and beats. The phase is in radians, of whichever clock it shall follow;
// all that swing equally fast on one clock swing together.
//
//     icon->color.a = Lerp(0.4f, 1, Swing(Time::time * speed));
#pragma once
#include <cmath>

inline float Swing(double phase) { return float((std::sin(phase) + 1) / 2); }
