// Stands between the game and the graphics library: counts what the card is asked for, and can leave its own work out.
#pragma once
#include <cstdint>

double ThreadTime();                                      // seconds that a processor worked for this thread

struct Card {
    static inline bool rasterise = true;                  // off: what remains is the game's own work
    static inline int drawCalls = 0;
    static inline double time = 0;                        // seconds that the driver took of this thread for pictures and shaders
    static inline int64_t pictures = 0, mostPictures = 0; // bytes that textures and pictures to draw into take now, and took at most
};
