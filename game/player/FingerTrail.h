// Follows one finger on the glass, and knows where its swipe began: where the finger came down or, as people wait for an obstacle with
// the thumb on the glass, where it rested last.
#pragma once
#include "engine/base/math.h"

struct Touch;

class FingerTrail {
public:
    explicit FingerTrail(const Touch& touch);
    int Finger() const { return _finger; }
    void Follow(Vec2 position, double oldest);            // a swipe that began before `oldest` doesn't count any more
    struct Swipe { Vec2 way; double began; };             // in pixels and unscaled time; a tap has a short way
    Swipe Lift(const Touch& touch) const;
private:
    int _finger;
    double _downSince;                                    // -Infinity: since the pause menu, so nothing counts until it has rested
    Vec2 _restPlace;                                      // it has hardly moved from there since `_restSince`
    double _restSince;
    Vec2 _swipeFrom;                                      // its swipe began there, at `_swipeSince`
    double _swipeSince;
};
