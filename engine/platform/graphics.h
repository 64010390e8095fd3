// The connection to the graphics card. The application opens it, and the system may end it at any time.
#pragma once

struct GraphicsContext {
    static inline unsigned context = 0;                   // number of contexts so far; objects of an older one are lost
    static inline bool ready = false;
    static inline bool isRemote = false;                  // another process draws, as in browsers: it compiles shaders aside, but textures have no swizzle
};
