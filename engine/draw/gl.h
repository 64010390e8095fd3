// OpenGL, for .cpp files only.
#pragma once
#include "engine/platform/graphics.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <cstdint>

struct Graphics : GraphicsContext {
    static inline int width = 1, height = 1;              // size of the current target
    static inline float unit = 1;                         // the value that the current target stores for 1: see Target::Unit
    static inline float covered = 0;                      // the lower part of the target that the UI will hide, 0 to 1
    static inline int64_t worlds = 0;                     // how often the world was painted, for measuring
    static int LowestRow() { return std::max(0, int(covered * float(height)) - 1); }
};

// Range of the colours in a target. UpTo2 stores half of the values. Any has fewer bits, which is enough for glows. All take 4 bytes a
// pixel, but Any takes 8 on devices that can't draw into its small format.
enum class Brightness { UpTo1, UpTo2, Any };

// A texture to draw into. It is smaller than wanted, in the same shape, where the device allows no texture as large as its window.
struct Target {
    unsigned frame = 0, texture = 0, context = 0;
    int width = 0, height = 0;
    Brightness brightness = Brightness::UpTo1;
    float Unit() const { return brightness == Brightness::UpTo2 ? 0.5f : 1; }   // the value that is stored for 1
    bool Size(int width, int height, Brightness brightness = Brightness::UpTo1);   // true: any of these has changed, so that the picture is empty
    void Begin() const;                                   // draws into it from now on. Its old content is lost, which spares phones from loading it
    void Free();
};

class Hash;
bool ListLights();                                        // false: there are none
void AddLightsLook(Hash& look);                           // see DrawList::AddLook
void PaintLights(const Target& picture);                  // before the world, as it costs phones much to change the target and come back
void ShineLights();                                       // multiplies the current target with the painted lights
bool WantsPostEffects();
void DrawPostEffects(const Target& picture, bool isNew, Target& to);   // isNew: the picture has changed since the last call
