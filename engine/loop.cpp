#include "engine/loop.h"
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include <chrono>
#include <thread>

void RunLoop() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    App::handlers = {PutGameAside, FocusGame, QuitGame};
    bool asked = false, paced = App::SetVerticalSync(false);   // paced: by the display
    auto last = Clock::now();
    while (!Quitting()) {
        App::PollEvents();
        if (GameIsAside()) { App::WaitForEvent(); last = Clock::now(); continue; }
        if (asked != FrameRate::verticalSync) paced = App::SetVerticalSync(asked = FrameRate::verticalSync);
        if (!paced && FrameRate::target > 0)
            std::this_thread::sleep_until(last + std::chrono::duration_cast<Clock::duration>(Seconds(1. / FrameRate::target)));
        auto now = Clock::now();
        double seconds = Seconds(now - last).count();
        Time::utc = SystemUtc() - seconds;                // the frame adds them
        RunFrame(seconds);
        last = now;
    }
    EndGame();
}
