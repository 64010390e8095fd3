// Plays a hack, and learns a move, like a child that can't read: does what the hand shows, and keeps the arrows in mind that it has
// seen.
#pragma once
#include "game/microgames/IMicroGame.h"
#include <map>

class Finger;

class Hacker {
public:
    bool Step(Finger& finger);                            // once per frame. False: nothing has stopped the run
private:
    bool Learn(Finger& finger);
    std::map<int, MicroGamePicture::Sign> _seen;       // on which lamp
    int _rest = 0;                                        // frames until the next move
    int _moment = 0;                                      // frames for which a touch has been right
};
