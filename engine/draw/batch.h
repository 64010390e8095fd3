// One sorted list of everything that is drawn. Neighbours in it with the same look are drawn in one call.
//
//     DrawCall call{.sort = {layer, order, depth}, .texture = font};
//     DrawVertex* v = list.AddQuads(call, letters);      // four a quad: lower left, lower right, upper right, upper left
#pragma once
#include "engine/draw/material.h"
#include <optional>

struct DrawVertex {
    Vec3 position;                                        // in the world, or pixels with y up in a screen pass
    Vec2 uv;
    Vec2 across;                                          // 0 to 1 over the whole object, for effects that don't follow the texture
    Color color;                                          // not multiplied by its opacity; may be brighter than 1
};

// Drawn first: the lower layer, then the lower order, then what is farther away, then what was added first.
struct DrawSort {
    int layer = 0;
    int order = 0;
    float depth = 0;                                      // distance from the camera's plane
};

struct DrawCall {
    DrawSort sort;
    Texture* texture = nullptr;                           // without: white
    const Material* material = nullptr;                   // without: the plain one
    const ShaderValues* values = nullptr;                 // over the material's; must stay until the list is drawn
    std::optional<Rect> clip;                             // in pixels of the screen, y up
    Rect region{0, 1, 1, -1};                             // of the texture that belongs to this, see Sprite::uv: the shader's _Region
    Rect area{0, 0, 1, 1};                                // that `across` runs over, in the object's own units: the shader's _Area
    bool ReadsRegion() const;                             // its shader follows `region` and `area`, also beyond the picture's end
};

struct Matrix { float m[16]; };                           // columns

class DrawList {
public:
    struct Mesh { DrawVertex* vertices; uint32_t* indices; };   // to be filled in before the next one is added
    Mesh Add(const DrawCall& call, int vertices, int indices);  // triangles; indices count from 0 for each call
    DrawVertex* AddQuads(const DrawCall& call, int quads);

    void Draw(const Matrix& view);                        // sorts, draws and empties the list
    void Clear();
    bool Empty() const { return _items.empty(); }

private:
    static constexpr uint32_t Quads = ~0u;                  // in place of the first index: the indices of quads are generated
    struct Item { uint32_t call = 0, firstVertex = 0, firstIndex, indexCount; };
    DrawVertex* AddItem(const DrawCall& call, int vertices, Item item);
    struct Place { uint64_t place, rest; };                 // layer and order; then the distance, and the item's number
    std::vector<DrawVertex> _vertices;
    std::vector<uint32_t> _indices, _sorted;
    std::vector<Item> _items;
    std::vector<DrawCall> _calls;                           // those that were added in a row and look alike share one
    std::vector<Place> _places;
};

// Passes that draw over the finished picture, after its effects: the UI, for instance. They run in the order in which they were added.
using ScreenPass = void (*)(DrawList& list);
void AddScreenPass(ScreenPass pass);
// Pixels with y up. What has a z is farther away and seen in perspective from the middle of the screen.
Matrix ScreenView(float width, float height);
