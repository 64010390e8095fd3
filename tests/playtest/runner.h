// Plays the run like a good player: looks at the road ahead, thinks a few moves through, and swipes.
#pragma once
#include "engine/base/math.h"

class Collider;
class Finger;

class Runner {
public:
    void Step(Finger& finger);                            // once per frame
private:
    int _rest = 0;                                        // frames until the next look
    Vec2 _size;                                           // of the player when it doesn't slide
    // What nobody tells a player either, so it is kept in mind:
    int _airJumps = 1;
    bool _dropped = false;
    double _slideStart = -10, _dashStart = -10;           // game time
    double _leftGround = -10;                             // without a jump
    const Collider* _ground = nullptr;                    // the platform it stands on, to compare only
    double _groundSince = 0;
};
