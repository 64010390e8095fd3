#include "game/player/FingerTrail.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/ui/pointer.h"
#include "game/player/PlayerInputHandler.h"
#include <algorithm>

static constexpr double RestTime = 0.3;                   // a finger that has hardly moved for so many seconds rests
static constexpr float MinSwipe = PlayerInputHandler::MinSwipeDistance;

FingerTrail::FingerTrail(const Touch& touch)
    : _finger(touch.id), _downSince(touch.down ? Time::unscaledTime : -Infinity), _restPlace(touch.down ? touch.start : touch.position),
      _restSince(Time::unscaledTime), _swipeFrom(_restPlace), _swipeSince(_downSince) {}

// Where it comes to rest after a swipe, the next one begins, but not before this one is too old to count: it hasn't been lifted yet.
void FingerTrail::Follow(Vec2 position, double oldest) {
    const double now = Time::unscaledTime;
    if (Length(position - _restPlace) > std::min(Pointers::DragDistance(), MinSwipe)) {   // thumbs drift
        _restPlace = position;
        _restSince = now;
    }
    const bool hasSwiped = Length(position - _swipeFrom) >= MinSwipe && _swipeSince >= oldest;
    if (now - _restSince <= RestTime || hasSwiped) return;
    _swipeFrom = _restPlace;
    _swipeSince = now;
}

FingerTrail::Swipe FingerTrail::Lift(const Touch& touch) const {
    const Vec2 way = touch.position - _swipeFrom;
    if (Length(way) >= MinSwipe) return {way, _swipeSince};
    const bool isQuick = Time::unscaledTime - _downSince <= PlayerInputHandler::MaxSwipeDuration;   // it may be a swipe with a stop on the way
    return {isQuick ? touch.position - touch.start : way, _downSince};
}
