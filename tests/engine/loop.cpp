// How often frames come, on a clock that the test turns.
#include "engine/input/input.h"
#include "engine/loop.h"
#include "engine/platform/screen.h"
#include "tests/test.h"
#include <cmath>
#include <random>

TEST("the display shows pictures equally long, at the rate that is closest to the wanted one") {
    constexpr struct { int display, wanted; double rate; } cases[] = {
        {60, 60, 60}, {59, 60, 59}, {72, 60, 72}, {75, 60, 75}, {90, 60, 45}, {100, 60, 50}, {119, 60, 59.5}, {120, 60, 60}, {144, 60, 72}, {165, 60, 55},
        {90, 90, 90}, {100, 100, 100}, {120, 120, 120}, {144, 120, 144}, {165, 120, 82.5}, {240, 120, 120},
        {30, 60, 30}, {60, 30, 30}, {72, 30, 36}, {90, 30, 30}, {120, 30, 30}, {144, 0, 144},
    };
    for (auto& c : cases) CHECK_NEAR(double(c.display) / FrameRate::RefreshesPerPicture(c.display, c.wanted), c.rate, 0.01);
}

TEST("the display's rate is measured from calls that may come late") {
    struct { std::vector<double> spans; int rate; } cases[] = {   // in ms
        {{16.7, 16.6, 16.7, 33.3, 16.7, 50}, 60}, {{8, 9, 8, 8, 9, 8, 8, 9}, 119}, {{6.9, 6.9, 13.9, 7, 6.9, 90}, 144},
        {{33.3, 33.4, 66.7, 33.3, 33.3, 100}, 30},        // a phone that saves power
        {{33.3, 16.7, 50, 33.3, 33.3}, 0}, {{16.7, 25, 8.3, 16.7, 24, 9.4, 16.7, 16.7}, 0}, {{33.3, 33.3, 33.3}, 0}, {{}, 0},
    };
    for (auto& c : cases) {
        for (double& span : c.spans) span /= 1000;
        CHECK_EQUAL(RefreshPace::MeasureRate(c.spans), c.rate);
    }
}

TEST("where the display only calls, all pictures come after the same number of its refreshes") {
    constexpr struct { int known, display, target; double rate; } cases[] = {   // known: from the time while the game loads
        {60, 60, 60, 60}, {72, 72, 60, 72}, {90, 90, 60, 45}, {120, 120, 60, 60}, {144, 144, 60, 72}, {165, 165, 60, 55}, {144, 144, 120, 144},
        {60, 144, 60, 72}, {30, 60, 60, 60}, {60, 120, 120, 120},                     // the first measurement was wrong, or the phone no longer saves power
        {120, 60, 120, 60}, {120, 60, 60, 60}, {90, 60, 60, 60}, {144, 60, 60, 60},   // now it does
    };
    std::mt19937 random(1);
    for (auto& c : cases) {
        Screen::refreshRate = c.known;
        FrameRate::target = c.target;
        RefreshPace pace;
        double last = 0;
        int uneven = 0, pictures = 0;
        for (int refresh = 0; refresh < 11 * c.display; refresh++) {
            const double noise = 0.001 * std::uniform_real_distribution()(random), now = 1000 + double(refresh) / c.display;
            if (!pace.IsDue(now + noise)) continue;
            if (refresh > c.display) {                    // in the first second, it measures
                pictures++;
                uneven += std::abs((now - last) * c.rate - 1) > 0.01;
            }
            last = now;
        }
        CHECK_NEAR(pictures, c.rate * 10, 1);
        CHECK_EQUAL(uneven, 0);
    }
    Screen::refreshRate = FrameRate::target = 60;
}

TEST("a display that slows down is noticed, unless the game itself could be too slow for every refresh") {
    constexpr struct { int known, calls; double seconds; int rate; } cases[] = {
        {144, 60, 1, 60}, {90, 60, 1, 60}, {120, 90, 1, 90}, {60, 90, 1, 90}, {60, 120, 1, 120},
        {120, 60, 3, 120}, {120, 60, 5, 60},              // at half the rate, only time tells
        {60, 30, 9, 60}, {90, 45, 9, 90}, {144, 48, 9, 144},   // the game is slow
    };
    FrameRate::target = 120;
    for (auto& c : cases) {
        Screen::refreshRate = c.known;
        RefreshPace pace;
        for (int call = 0; call < c.seconds * c.calls; call++) pace.IsDue(1000 + double(call) / c.calls);
        CHECK_EQUAL(Screen::refreshRate, c.rate);
    }
    Screen::refreshRate = 60;
    RefreshPace uneven;                                   // the display has 120 Hz again, but the game needs more than one refresh for a picture
    for (int call = 0, refresh = 0; call < 99; refresh += ++call % 3 ? 2 : 1) uneven.IsDue(1000 + refresh / 120.);
    CHECK_EQUAL(Screen::refreshRate, 120);
    // When the game is too slow for 120 Hz again and again, the rate soon stays; it always follows a display that rests until it is touched.
    for (bool plays : {true, false}) {
        RefreshPace pace;
        double now = 1000;
        for (int spell = 0; spell < 5; spell++) for (int call = 0; call < 1200; call++) {
            if (plays) Input::FeedTouch(0, {}, call % 60 == 0);
            Input::NextFrame();
            pace.IsDue(now += call < 600 ? 1 / 120. : 1 / 60.);
        }
        CHECK_EQUAL(Screen::refreshRate, plays ? 120 : 60);
    }
    Screen::refreshRate = FrameRate::target = 60;
}

TEST("frames come at the target's rate, whether or not the display holds them back") {
    constexpr struct { int target; bool sync; double work, display; int rate, refreshRate = 60; } cases[] = {   // seconds; display: its picture's, 0: it doesn't wait
        {60, false, 0.004, 0, 60}, {30, false, 0.004, 0, 30}, {120, false, 0.004, 0, 120}, {0, false, 0.004, 0, 250},
        {60, true, 0.004, 1 / 60., 60}, {60, true, 0.004, 1 / 50., 50}, {60, true, 0.004, 0, 60}, {60, false, 0.02, 0, 50},
        {60, true, 0.014, 0, 60}, {120, true, 0.007, 0, 120, 120}, {60, true, 0.014, 1 / 60., 60},
        {60, true, 0.004, 0, 72, 144}, {60, true, 0.004, 1 / 72., 72, 144}, {60, true, 0.004, 1 / 144., 72, 144}, {60, false, 0.004, 0, 60, 144},
    };
    for (auto& c : cases) {
        FrameRate::target = c.target;
        FrameRate::verticalSync = c.sync;
        Screen::refreshRate = c.refreshRate;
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
    Screen::refreshRate = FrameRate::target = 60;
    FrameRate::verticalSync = true;
}
