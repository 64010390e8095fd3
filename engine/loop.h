// The main loop in a window: frames until the game or the player quits.
#pragma once

void RunLoop();

// The frame rate; may be changed at any time.
struct FrameRate {
    static inline bool verticalSync = true;               // follows the display's refresh rate; off for displays that are faster than `target`
    static inline int target = 60;                        // frames per second; 0: unlimited
};

// Keeps the target frame rate wherever the display doesn't limit it.
class FramePace {
public:
    double NextFrame(double now, bool display);           // returns the frame's start time. `display` says whether vertical sync is on
private:
    double _due = 0, _measuredFrom = 0;
    int _frames = 0;                                      // frames since `_measuredFrom`
    bool _waits = true;                                   // the display limits the frame rate, as far as known
};
