// Plays a hack like somebody who has never seen it: looks up late, reads the instruction word by word, and then does what the text says
// or what the hand shows, with a person's reaction time and imprecision. It doesn't know what wins.
#pragma once
#include "engine/base/random.h"
#include "game/microgames/IMicroGame.h"
#include <map>

class Finger;

class FirstTimer {
public:
    explicit FirstTimer(int seed);
    void Step(const IMicroGame& game, Finger& finger);    // call it once per frame, from the moment in which the hack opens
private:
    using Sign = MicroGamePicture::Sign;
    void Watch(const IMicroGame& game);
    bool IsTooLate(const IMicroGame& game) const;
    Sign Choose(const IMicroGame& game);                  // None: there is nothing to do yet
    void Make(Sign move, Finger& finger);
    double About(double seconds);                         // how long something takes him this time

    SeededRandom _dice;
    bool _goesByText;                                     // rather than by the hand
    std::string _text;                                    // the instruction, as he has read it
    struct Glimpse { Sign sign; double seconds; };
    std::map<int, Glimpse> _seen;                         // the arrow on each lamp
    float _dial = 0, _dialMoves = 0;                      // where the marker on the dial is, and how far it has moved in this frame

    // Real time:
    double _attendsAt = -1;                               // until then, he doesn't look, or he reads
    double _moveAt = 0, _pressedAt = 0;
    Sign _move = Sign::None, _last = Sign::None;          // what he will do at `_moveAt`, and what he did last
    int _repeats = 0;                                     // how often he has done that in a row
    bool _holds = false;                                  // his finger stays on the glass
};
