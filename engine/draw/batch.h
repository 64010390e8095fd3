// A sorted list of everything that is drawn. Neighbours with the same texture and material are drawn in one call.
//
//     DrawCall call{.sort = {layer, order, depth}, .texture = font};
//     DrawVertex* v = list.AddQuads(call, letters);      // four per quad: lower left, lower right, upper right, upper left
#pragma once
#include "engine/base/hash.h"
#include "engine/draw/material.h"
#include <optional>

struct DrawVertex {
    Vec3 position;                                        // in the world, or pixels with y up in a screen pass
    Vec2 uv;
    Vec2 across;                                          // 0 to 1 over the whole object, for effects that don't use texture coordinates
    Color color;                                          // not premultiplied; may be above 1
};

// Draw order: by layer, then by order, then from far to near, then as they were added.
struct DrawSort {
    int layer = 0;
    int order = 0;
    float depth = 0;                                      // distance from the camera's plane
};

struct DrawCall {                                         // DrawList::AddLook has to know each field that changes the picture
    DrawSort sort;
    Texture* texture = nullptr;                           // without one, the shape is white
    const Material* material = nullptr;                   // without one, it is Shader::Plain
    const ShaderValues* values = nullptr;                 // these override the material's, and must exist until the list is drawn
    std::optional<Rect> clip;                             // in pixels of the screen, y up
    Rect region{0, 1, 1, -1};                             // the part of the texture that belongs to this, see Sprite::uv: the shader's _Region
    Rect area{0, 0, 1, 1};                                // the rectangle that `across` covers, in the object's own units: the shader's _Area
    Texture* Replacement() const;                         // the texture that its values put in place of its own, or nullptr
    bool ReadsRegion() const;                             // true if its shader uses `region` and `area`: then calls that differ in them can't be joined
};

struct Matrix { float m[16]; };                           // column by column

class DrawList {
public:
    struct Mesh { DrawVertex* vertices; uint32_t* indices; };   // fill it before adding the next one
    Mesh Add(const DrawCall& call, int vertices, int indices);  // triangles; indices count from 0 for each call
    DrawVertex* AddQuads(const DrawCall& call, int quads);

    void Draw(const Matrix& view);                        // sorts, draws and empties the list
    static inline bool onlyNotesTextures = false;         // draws nothing, but calls ReadSoon for the textures that it needs
    // Adds everything that decides how the list looks, for comparing it with an earlier one. This counts as a use of its textures, as they
    // will be needed again.
    void AddLook(Hash& look) const;
    void Clear();
    bool Empty() const { return _items.empty(); }

private:
    static constexpr uint32_t Quads = ~0u;                  // a `firstIndex` that says that the indices are generated
    struct Item { uint32_t call = 0, firstVertex = 0, firstIndex, indexCount; };
    DrawVertex* AddItem(const DrawCall& call, int vertices, Item item);
    struct Place { uint64_t place, rest; };                 // sort key: layer and order; then distance and item number
    std::vector<DrawVertex> _vertices;
    std::vector<uint32_t> _indices, _sorted;
    std::vector<Item> _items;
    std::vector<DrawCall> _calls;                           // consecutive items with the same look share one
    std::vector<Place> _places;
};

// Passes that draw over the picture after the post effects, such as the UI. They run in the order in which they were added.
using ScreenPass = void (*)(DrawList& list);
void AddScreenPass(ScreenPass pass);
// A view for coordinates in pixels with y up. A positive z is farther away, in perspective around the middle of the screen.
Matrix ScreenView(float width, float height);
