// Plays the run like a good player: looks at the road ahead, thinks a few moves through, and swipes.
#pragma once
#include "tests/playtest/foresight.h"
#include "tests/playtest/frames.h"
#include <string>

class Finger;

class Runner {
public:
    virtual ~Runner() = default;
    void Step(Finger& finger, double seconds);            // once per frame, with the length of the last one

    bool modest = false;                                  // touches no coin where there is a way around it

    // The threat that left the least time between its coming into view and the last moment at which a move saved the player.
    struct Warning {
        float seconds = Infinity;
        std::string threat, place;                        // what it was, and the piece of road on which it stood
        float speed = 0;                                  // the speed of the run at that place
    };
    bool measures = false;                                // fills in `shortest`, which is slow
    Warning shortest;
protected:
    struct Sight {
        Stance now;
        Road road;
        const PlayerPhysicsConfigSO& rules;
        Vec2 size;                                        // the player's size when it doesn't slide
        bool isHurried;                                   // the wall behind has come close
        int stepsToSwipe;
        Foresight Think(Caution caution) const {
            caution.stepsToSwipe = stepsToSwipe;
            return {road, rules, size, caution};
        }
    };
    virtual Move Choose(Sight& sight);                    // what to do now
    static bool Sees(Vec2 place);                         // it is in view, and not in the dark
    bool _seesPickups = false;                            // true if the sight's road has pickups
private:
    void Measure(const GameObject* threat, Vec2 place, float lastMove, float speed);   // speed: at which player and threat approach each other
    const GameObject* _threat = nullptr;                  // the next threat. Without one, it is a hole. The pointer is only compared
    float _threatAt = 0;                                  // where the next threat is, as a distance of the run
    double _seen = 0;                                     // the game time when the threat came into view
    Warning _warning;

    Rest _rest;                                           // the time until the next look
    float _picture = FrameTime, _frame = FrameTime;       // how long a picture is shown, and a frame of the game, on average: see RunPicture
    Vec2 _size;                                           // the player's size when it doesn't slide
    // The game doesn't show these, so the runner keeps count itself:
    int _airJumps = 1;
    bool _dropped = false;
    double _slideStart = -10, _dashStart = -10;           // game time
    double _leftGround = -10;                             // the game time when it ran off the ground without a jump
    const Collider* _ground = nullptr;                    // the platform it stands on, to compare only
    double _groundSince = 0;
};
