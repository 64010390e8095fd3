// Pictures in the world.
//
//     coin { SpriteRenderer { sprite: coin-face  color: #fd4  sortingLayer: Foreground  order: 3 } }
#pragma once
#include "engine/draw/flat.h"
#include "engine/draw/renderer.h"

// A picture: a texture, or a part of an atlas. Three are built in, white and 1 unit wide: `square`, `circle` and the blurred `soft-dot`.
class Sprite final : public Asset {
public:
    static Sprite* Create(Texture* texture, float pixelsPerUnit = 100, Vec2 pivot = {0.5f, 0.5f});   // shows the whole texture

    Ref<Texture> texture;
    Rect uv{0, 1, 1, -1};                                 // from the lower left corner; the height is negative, as rows are stored from the top
    Vec2 size{1, 1};                                      // in pixels, including transparent margins
    Rect drawn{0, 0, 1, 1};                               // in pixels: the part without transparent margins. Only this part is in the texture
    float pixelsPerUnit = 100;
    Vec2 pivot{0.5f, 0.5f};                               // 0 to 1: the point at the object's position
    struct Border { float left = 0, bottom = 0, right = 0, top = 0; } border;   // in pixels: edges that nine-slicing doesn't stretch

    Rect LocalBounds() const;                             // in units, around the pivot
};

// Calls Texture::ReadSoon for the pictures of an object and its children, which may be inactive or a template's.
void ReadPicturesSoon(const GameObject& object);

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
