// A flat mesh in its own space: pictures and texts, on a canvas or in the world.
#pragma once
#include "engine/draw/batch.h"

class FlatMesh {
public:
    struct Run { Texture* texture; Rect region; int end; };   // vertices up to `end` use this texture
    std::vector<DrawVertex> vertices;                     // quads: lower left, lower right, upper right, upper left
    std::vector<Run> runs;
    bool triangles = false;                               // three vertices per triangle, instead of quads

    void Clear() { vertices.clear(); runs.clear(); triangles = false; }
    DrawVertex* AddQuads(Texture* texture, int count, const Rect& region = {0, 0, 1, 1});
    void AddQuad(Texture* texture, const Rect& place, const Rect& uv, const Color& color);
    void MakeTriangles();                                 // converts the quads, for effects that subdivide them

    // `area` is the rectangle around the whole mesh; shaders compute positions inside it.
    void Draw(DrawList& list, DrawCall call, const Affine& place, const Color& tint, const Rect& area);
};

// How a flat mesh lies on the screen, for texts, which have to be sharp there.
struct PixelGrid {
    float scale = 1;                                      // pixels per unit
    float atRest = 1;                                     // pixels per unit when no animation changes the size
    bool aligned = false;                                 // not rotated
    Vec2 origin;                                          // the pixel at the mesh's {0, 0}. Only valid if it is aligned
};
