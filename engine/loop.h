// The main loop in a window: frames until the game or the player quits.
#pragma once

void RunLoop();

// How often frames come: plain values that anybody may write.
struct FrameRate {
    static inline bool verticalSync = true;               // as often as the display shows a picture; the target doesn't count then
    static inline int target = 60;                        // frames per second; 0: as many as there can be
};
