// The clocks of a frame. Set by the frame loop; tests step them instead, which makes no difference to the game.
#pragma once
#include <cstdint>
#include <ctime>

double SystemUtc();                                       // for the frame loop only; all other code reads Time

// Measures how long work takes, for a report. Game logic must never depend on it.
class Stopwatch {
public:
    double Restart();                                     // returns the ms since its creation or the last restart
private:
    int64_t _start = Now();
    static int64_t Now();
};

struct Time {
    static inline float timeScale = 1;                    // may be set from anywhere
    static inline float fixedDeltaTime = 0.02f;           // length of a physics step in game time
    static inline float maxDeltaTime = 0.05f;             // a slower frame slows the game down instead of letting it leap
    static inline double time = 0;                        // game time
    static inline float deltaTime = 0;                    // game time of this frame; inside a fixed step, the step's
    static inline float smoothDeltaTime = 0;              // average of recent frames
    static inline double unscaledTime = 0;                // goes on while the game is paused
    static inline float unscaledDeltaTime = 0;            // capped, so that a long sleep isn't one huge step
    static inline float fixedUnscaledDeltaTime = 0.02f;
    static inline double realtime = 0;                    // seconds since the start of the process
    static inline int64_t frameCount = 0;

    // The wall clock, which the player can set forwards and back: Format("{0:yyyyMMdd}", Time::UtcDate())
    static inline double utc = SystemUtc();               // seconds since 1970-01-01 00:00 UTC
    static std::tm UtcDate();
    static std::tm LocalDate();                           // in the phone's time zone
};
