// Frames of a simulated phone: how long they take, and in which of them a simulated player acts.
#pragma once
#include "engine/base/random.h"
#include <string>
#include <vector>

inline constexpr double FrameTime = 1 / 60.;              // seconds, on a phone whose frames are even

// Whether something that is due in so many seconds happens now: in the frame that is nearest to it, or later.
inline bool IsNow(double seconds, double frame) { return seconds < frame / 2; }

class Rest {                                              // the pause of a simulated player between two moves
public:
    void Begin(float seconds) { _left = seconds; }
    bool Pass(float frame) { return IsNow(_left -= frame, frame); }   // lets the time of a frame pass, and returns whether it is over
private:
    float _left = 0;
};

// Real phones are uneven: a display shows pictures only when it refreshes, a hot phone gets slower, and some frames take long.
class FrameTimes {
public:
    static constexpr const char* Usual = "60";            // frames as long as FrameTime
    static constexpr const char* Usage =
        "RATE... [each SECONDS] [jitter PERCENT] [hangs SECONDS] (frames a second. Several rates take turns, with every frame or after some SECONDS."
        " jitter: frames vary by up to this much. hangs: every few seconds, a frame takes up to this long)";

    explicit FrameTimes(const std::string& text, int seed = 1);   // as in Usage. Throws StepFailed if it doesn't understand the text
    double Next();                                        // seconds
private:
    std::vector<double> _rates;
    double _each = 0, _jitter = 0, _hangs = 0;
    double _now = 0, _nextHang = 0;                       // seconds since the first frame
    size_t _count = 0;                                    // of frames
    SeededRandom _dice{1};
};
