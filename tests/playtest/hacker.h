// Plays hacks and tutorial tips by following the hand that the game shows, without reading any text. It remembers the arrows that it
// has seen.
#pragma once
#include "game/microgames/IMicroGame.h"
#include <map>

class Finger;

class Hacker {
public:
    bool Step(Finger& finger);                            // call it once per frame. False when neither a hack nor a tip is shown
private:
    bool Learn(Finger& finger);
    bool HasRested();
    std::map<int, MicroGamePicture::Sign> _seen;          // the arrow on each lamp
    bool _sees = false;                                   // a hack is open
    bool _holds = false;                                  // the finger stays on the glass
    double _now = 0;                                      // the real clock at the last step
    float _picture = 0;                                   // seconds since the step before it
    float _rest = 0;                                      // seconds until the next move
    float _moment = 0;                                    // seconds for which a touch has been right so far
};
