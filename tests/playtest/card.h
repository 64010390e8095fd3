// Replaces some functions of the graphics library, to count draw calls and texture memory and to skip the drawing itself.
#pragma once
#include <cstdint>

double ThreadTime();                                      // processor time of this thread, in seconds

struct Card {
    static inline bool rasterise = true;                  // off: nothing is drawn, so that only the game's own work is measured
    static inline int drawCalls = 0;
    static inline double time = 0;                        // seconds that the driver spent on this thread for textures and shaders
    static inline int64_t pictures = 0, mostPictures = 0; // bytes of all textures and render targets: now, and at most so far
};
