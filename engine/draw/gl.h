// The graphics card, for .cpp files only.
#pragma once
#include <GLES3/gl3.h>

struct Graphics {
    static inline unsigned context = 0;                   // counts the contexts; names made in an older one are gone
    static inline bool ready = false;
};

// A render target.
struct Target {
    unsigned frame = 0, texture = 0, context = 0;
    int width = 0, height = 0;
    bool bright = false;                                  // holds colours above 1, where the device can
    void Size(int width, int height, bool bright = false);   // keeps it when nothing changed
    void Begin() const;                                   // draws a new picture. What it held is given up, so that phones needn't fetch it
    void Continue() const;                                // draws over what it holds
    void Free();
};

void DrawLights(const Target& picture);
bool WantsPostEffects();
void DrawPostEffects(const Target& picture, Target& to);
