// Plays hacks and tutorial tips by following the hand that the game shows, without reading any text. It remembers the arrows that it
// has seen.
#pragma once
#include "game/microgames/IMicroGame.h"
#include "tests/playtest/frames.h"
#include <map>

class Finger;

class Hacker {
public:
    // Call it once per frame, with the length of the last one. Returns false when neither a hack nor a tip is shown.
    bool Step(Finger& finger, double seconds);
private:
    bool Learn(Finger& finger, float frame);
    std::map<int, MicroGamePicture::Sign> _seen;          // the arrow on each lamp
    bool _sees = false;                                   // a hack is open
    bool _holds = false;                                  // the finger stays on the glass
    Rest _rest;                                           // the time until the next move
    float _moment = 0;                                    // seconds for which a touch has been right so far
};
