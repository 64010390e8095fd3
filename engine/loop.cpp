#include "engine/loop.h"
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/platform/screen.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <numeric>
#include <thread>
#include <utility>

// Of two rates that are equally close, the higher one.
int FrameRate::RefreshesPerPicture(int display, int wanted) {
    if (wanted <= 0 || display <= wanted) return 1;
    const int few = display / wanted;
    const double above = double(display) / few - wanted, below = wanted - double(display) / (few + 1);
    return above <= below ? few : few + 1;
}
int FrameRate::RefreshesPerPicture() { return RefreshesPerPicture(Screen::refreshRate, target); }
double FrameRate::Even() { return double(Screen::refreshRate) / RefreshesPerPicture(); }

// Some drivers accept vertical sync, but don't wait for the display. This is detected by a frame rate above the target.
double FramePace::NextFrame(double now, bool display) {
    constexpr double Tolerance = 1.1;
    if (FrameRate::target <= 0) return now;
    const double length = 1 / (FrameRate::verticalSync ? FrameRate::Even() : FrameRate::target), measured = now - _measuredFrom;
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

// Late calls make single spans longer and the next ones shorter. So only a length counts that many of them have.
int RefreshPace::MeasureRate(std::span<double> spans) {
    constexpr size_t Fewest = 4;                          // spans
    constexpr double Alike = 1.25, Short = 0.125, Usual = 0.375;   // Short, Usual: where such spans are when all are sorted, from 0 to 1
    if (spans.size() < Fewest) return 0;
    std::sort(spans.begin(), spans.end());
    const auto at = [&](double place) { return spans[size_t(place * double(spans.size()))]; };
    const double usual = at(Usual);
    if (usual > Alike * at(Short)) return 0;
    const auto from = std::lower_bound(spans.begin(), spans.end(), usual / Alike), to = std::upper_bound(from, spans.end(), usual * Alike);
    return int(std::lround(double(to - from) / std::accumulate(from, to, 0.)));
}

// While the game is too slow for each refresh, calls come rarely, too: at every second one, or every third. So a rate that would fit to that
// only counts as the display's after some time, and one that is too low for a phone's display never does.
void RefreshPace::LearnRate() {
    constexpr double Alike = 1.05, Between = 0.1;         // Alike: a factor between two rates. Between: refreshes away from a whole number of them
    constexpr int Lowest = 55, FewTouches = 2;            // calls per second; fingers that came down
    int calls = MeasureRate(_spans);                      // per second
    const double time = std::accumulate(_spans.begin(), _spans.end(), 0.);
    // They come unevenly, but more often than the display was thought to be: some of them at its true rate.
    if (calls == 0 && double(_spans.size()) > Alike * Screen::refreshRate * time) calls = int(std::lround(1 / _spans[_spans.size() / 8]));
    if (calls == 0) return;
    const double refreshes = double(Screen::refreshRate) / calls;   // from one call to the next
    const bool isSlower = refreshes > Alike && calls >= Lowest, isSure = std::abs(refreshes - std::round(refreshes)) > Between;
    _slower = isSlower ? _slower + 1 : 0;
    if (!isSlower && !_isGuess) _touches = 0;
    const bool isFaster = refreshes * Alike < 1;
    if (!isFaster && !(isSlower && (isSure || _slower >= _patience))) return;
    // Some displays rest until they are touched. After more touches, it was the game: next time, GameBootstrap gets to lower its rate first.
    if (isFaster && _isGuess && _touches > FewTouches) _patience *= 2;
    _isGuess = !isFaster && !isSure;
    Screen::refreshRate = calls;
}

bool RefreshPace::IsDue(double now) {
    constexpr size_t Measured = 32;                       // spans
    constexpr double Shortest = 0.002;                    // seconds. Some browsers round the time so much that two calls have the same
    constexpr double Early = 0.6;                         // the part of a refresh by which a picture may come too early
    const double span = now - std::exchange(_refresh, now);
    if (span > Shortest) _spans.push_back(span);
    _touches += Input::TouchDown();
    if (_spans.size() == Measured) {
        LearnRate();
        _spans.clear();
    }
    // Measured in time, as the display may have slowed down a moment ago.
    if ((now - _picture) * Screen::refreshRate < FrameRate::RefreshesPerPicture() - Early) return false;
    _picture = now;
    return true;
}

void RunLoop() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    App::handlers = {PutGameAside, FocusGame, QuitGame};
    int asked = 0;
    bool display = App::SetVerticalSync(0);
    FramePace pace;
    auto last = Clock::now();
    while (!Quitting()) {
        const int refreshes = FrameRate::verticalSync ? FrameRate::RefreshesPerPicture() : 0;
        if (asked != refreshes) {
            display = App::SetVerticalSync(asked = refreshes);
            pace = {};
        }
        const double next = pace.NextFrame(Seconds(Clock::now().time_since_epoch()).count(), display);
        std::this_thread::sleep_until(Clock::time_point(std::chrono::duration_cast<Clock::duration>(Seconds(next))));
        App::PollEvents();                                // now, or what a finger did meanwhile would be seen a picture late
        if (GameIsAside()) { App::WaitForEvent(); last = Clock::now(); continue; }
        auto now = Clock::now();
        double seconds = Seconds(now - last).count();
        Time::utc = SystemUtc() - seconds;                // RunPicture adds these seconds again
        RunPicture(seconds);
        last = now;
    }
    EndGame();
}
