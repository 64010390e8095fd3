// The main loop in a window: frames until the game or the player quits.
#pragma once

void RunLoop();

// The frame rate; may be changed at any time.
struct FrameRate {
    static inline bool verticalSync = true;               // follows the display's refresh rate, but not above `target`
    static inline int target = 60;                        // frames per second; 0: unlimited
};

// Holds frames back until their time has come, where the display doesn't.
class FramePace {
public:
    double NextFrame(double now, bool display);           // when it may begin. display: said to set the pace
private:
    double _due = 0, _last = 0;
    int _early = 0;                                       // frames in a row
};
