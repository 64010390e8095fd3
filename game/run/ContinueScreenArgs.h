// What the revive offer shows, and the callbacks for the answer.
#pragma once
#include <functional>

struct ContinueScreenArgs {
    std::function<void()> OnContinue, OnTimeoutOrCancel;
    float CountdownTime = 0;                              // seconds. With 0, the screen's own time applies
    int LivesLost = 0, MaxLives = 0;
    int DistanceReached = 0, CoinsEarned = 0, XpEarned = 0, ProgressMeters = 0;
};
