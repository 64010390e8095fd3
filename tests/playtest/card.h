// Replaces some functions of the graphics library, to count draw calls, pixels, shader operations and texture memory, and to skip
// the drawing itself.
#pragma once
#include <cstdint>
#include <map>
#include <string>

double ThreadTime();                                      // processor time of this thread, in seconds

struct Card {
    static inline bool rasterise = true;                  // off: nothing is drawn, so that only the game's own work is measured
    static inline int drawCalls = 0;
    static inline double time = 0;                        // seconds that the driver spent on this thread for textures and shaders
    static inline int64_t pictures = 0, mostPictures = 0; // bytes of all textures and render targets: now, and at most so far

    // What a shader has painted. Operations are counted in the driver's optimised code, once per resulting number or texture read;
    // of branches, both sides count.
    struct Painted { int64_t pixels = 0, operations = 0; };
    static inline std::map<std::string, Painted> painted; // by name of the shader
    static void CountPixels();                            // has to be called before the OpenGL context exists
    static void SumUp();                                  // adds what was painted since the last call to `painted`
};
