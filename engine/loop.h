// The main loop in a window: frames until the game or the player quits.
#pragma once

void RunLoop();

// The frame rate; may be changed at any time.
struct FrameRate {
    static inline bool verticalSync = true;               // follows the display's refresh rate; `target` is ignored then
    static inline int target = 60;                        // frames per second; 0: unlimited
};
