// How often frames come, on a clock that the test turns.
#include "engine/loop.h"
#include "tests/test.h"
#include <cmath>

TEST("frames come at the target's rate, whether or not the display holds them back") {
    constexpr struct { int target; bool sync; double work, display; int rate; } cases[] = {   // seconds; display: its picture's, 0: it doesn't wait
        {60, false, 0.004, 0, 60}, {30, false, 0.004, 0, 30}, {120, false, 0.004, 0, 120}, {0, false, 0.004, 0, 250},
        {60, true, 0.004, 1 / 60., 60}, {60, true, 0.004, 1 / 50., 50}, {60, true, 0.004, 0, 60}, {60, false, 0.02, 0, 50},
        {60, true, 0.014, 0, 60}, {120, true, 0.007, 0, 120}, {60, true, 0.014, 1 / 60., 60},
    };
    for (auto& c : cases) {
        FrameRate::target = c.target;
        FramePace pace;
        double now = 1000;
        int frames = 0;
        auto play = [&](double until) {
            for (; now < until; frames++) {
                const double next = pace.NextFrame(now, c.sync);
                if (next > now) now = next + 0.0003;      // no sleep ends on time
                now += c.work;
                if (c.display > 0) now = std::ceil(now / c.display) * c.display;
            }
        };
        play(1002.5);
        frames = 0;
        play(1012.5);
        CHECK_NEAR(frames, c.rate * 10, 2);
    }
    FrameRate::target = 60;
}
