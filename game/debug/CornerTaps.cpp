#include "game/debug/CornerTaps.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"

bool CornerTaps::Done(float zoneSize, int needed, float resetTime) {
    if (!Input::PointerUp()) return false;
    Vec2 way = Input::PointerPosition() - PointOf(_corner) * Screen::Size(), zone = Screen::Size() * zoneSize;
    if (std::abs(way.x) >= zone.x || std::abs(way.y) >= zone.y) return false;

    double since = Time::unscaledTime - std::exchange(_lastTapTime, Time::unscaledTime);
    _tapCount = since > resetTime ? 1 : _tapCount + 1;
    if (_tapCount < needed) return false;
    _tapCount = 0;
    return true;
}
