// The shape of something flat before it is placed: pictures and letters, on a canvas or in the world.
#pragma once
#include "engine/draw/batch.h"

class FlatMesh {
public:
    struct Run { Texture* texture; Rect region; int end; };   // up to this vertex, that texture
    std::vector<DrawVertex> vertices;                     // quads: lower left, lower right, upper right, upper left
    std::vector<Run> runs;
    bool triangles = false;                               // then three vertices make one

    void Clear() { vertices.clear(); runs.clear(); triangles = false; }
    DrawVertex* AddQuads(Texture* texture, int count, const Rect& region = {0, 0, 1, 1});
    void AddQuad(Texture* texture, const Rect& place, const Rect& uv, const Color& color);
    void MakeTriangles();                                 // from quads, for effects that divide them

    // `area` is what the whole of it covers, for shaders that need a place in it.
    void Draw(DrawList& list, DrawCall call, const Affine& place, const Color& tint, const Rect& area);
};

// How a flat thing lies on the screen, for content that has to be sharp there.
struct PixelGrid {
    float scale = 1;                                      // pixels per unit now
    float atRest = 1;                                     // the same without animations of its size
    bool aligned = false;                                 // its axes are those of the screen
    Vec2 origin;                                          // the pixel under its own {0, 0}, if it is aligned
};
