#include "engine/loop.h"
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include <algorithm>
#include <chrono>
#include <thread>

// Some drivers accept vertical sync, but don't wait for the display. This is detected by a frame rate above the target.
double FramePace::NextFrame(double now, bool display) {
    constexpr double Tolerance = 1.1;
    if (FrameRate::target <= 0) return now;
    const double length = 1. / FrameRate::target, measured = now - _measuredFrom;
    _frames++;
    if (measured >= 1) {                                  // seconds
        _waits = _waits && _frames * length < Tolerance * measured;
        _measuredFrom = now;
        _frames = 0;
    }
    if (display && _waits) return _due = now;
    _due = std::max(_due + length, now - length);         // a late frame is followed by shorter ones, so that the average rate is kept
    return std::max(_due, now);
}

void RunLoop() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    App::handlers = {PutGameAside, FocusGame, QuitGame};
    bool asked = false, display = App::SetVerticalSync(false);
    FramePace pace;
    auto last = Clock::now();
    while (!Quitting()) {
        App::PollEvents();
        if (GameIsAside()) { App::WaitForEvent(); last = Clock::now(); continue; }
        if (asked != FrameRate::verticalSync) {
            display = App::SetVerticalSync(asked = FrameRate::verticalSync);
            pace = {};
        }
        const double next = pace.NextFrame(Seconds(Clock::now().time_since_epoch()).count(), display);
        std::this_thread::sleep_until(Clock::time_point(std::chrono::duration_cast<Clock::duration>(Seconds(next))));
        auto now = Clock::now();
        double seconds = Seconds(now - last).count();
        Time::utc = SystemUtc() - seconds;                // RunPicture adds these seconds again
        RunPicture(seconds);
        last = now;
    }
    EndGame();
}
