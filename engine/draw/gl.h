// The graphics card, for .cpp files only.
#pragma once
#include <GLES3/gl3.h>
#include <algorithm>

struct Graphics {
    static inline unsigned context = 0;                   // counts the contexts; names made in an older one are gone
    static inline bool ready = false;
    static inline int width = 1, height = 1;              // of the picture that is drawn into now
    static inline float unit = 1;                         // what 1 is written as there: see Target
    static inline float covered = 0;                      // the part of its height, from below, that nobody will see
    static int LowestRow() { return std::max(0, int(covered * float(height)) - 1); }
};

// How bright the colours in a picture can be. Those up to 2 are written halved; those without a limit are coarser, and good for a glow.
enum class Brightness { UpTo1, UpTo2, Any };

// A picture that can be drawn into.
struct Target {
    unsigned frame = 0, texture = 0, context = 0;
    int width = 0, height = 0;
    Brightness brightness = Brightness::UpTo1;
    float Unit() const { return brightness == Brightness::UpTo2 ? 0.5f : 1; }   // what 1 is written as
    void Size(int width, int height, Brightness brightness = Brightness::UpTo1);   // keeps it when nothing changed
    void Begin() const;                                   // draws a new picture. What it held is given up, so that phones needn't fetch it
    void Continue() const;                                // draws over what it holds
    void Free();
};

void DrawLights(const Target& picture);
bool WantsPostEffects();
void DrawPostEffects(const Target& picture, Target& to);
