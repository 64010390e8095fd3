// Flat pictures in the world.
//
//     coin { SpriteRenderer { sprite: coin-face  color: #fd4  sortingLayer: Foreground  order: 3 } }
#pragma once
#include "engine/draw/flat.h"
#include "engine/draw/renderer.h"

// A picture, or its part of an atlas. Besides those under assets/ there are `square` (white, 1 by 1 unit) and `circle` (1 across).
class Sprite final : public Asset {
public:
    static Sprite* Create(Texture* texture, float pixelsPerUnit = 100, Vec2 pivot = {0.5f, 0.5f});   // the whole texture, at run time

    Ref<Texture> texture;
    Rect uv{0, 1, 1, -1};                                 // from the lower left corner; rows are stored from the top, hence the minus
    Vec2 size{1, 1};                                      // in pixels, the clear margin included
    Rect drawn{0, 0, 1, 1};                               // in pixels: what is left of it without that margin, which `uv` shows
    float pixelsPerUnit = 100;
    Vec2 pivot{0.5f, 0.5f};                               // 0 to 1: the point that lies on the object
    struct Border { float left = 0, bottom = 0, right = 0, top = 0; } border;   // in pixels: the edges that nine-slicing keeps

    Rect LocalBounds() const;                             // in units, around the pivot
};

ENUM(SpriteDrawMode, Simple, Sliced, Tiled);

class SpriteRenderer final : public Renderer {
public:
    Ref<Sprite> sprite;
    Color color;
    bool flipX = false, flipY = false;
    SpriteDrawMode drawMode = SpriteDrawMode::Simple;
    Vec2 size{1, 1};                                      // in units, for Sliced and Tiled

    Rect LocalBounds() const;
    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    void Describe(Fields& f);
private:
    void OnEnlist() override;
};

// The quads of a sprite that fills `area`.
struct SpriteShape { SpriteDrawMode mode = SpriteDrawMode::Simple; bool flipX = false, flipY = false; float pixelsPerUnit = 100; };
void AddSprite(FlatMesh& mesh, const Sprite& sprite, const Rect& area, const SpriteShape& shape, Color color);
