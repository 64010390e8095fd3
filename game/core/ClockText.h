// A time as a clock shows it, in minutes and seconds.
#pragma once
#include "engine/base/format.h"

inline std::string ClockText(int seconds) { return Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60); }   // 65: "01:05"
