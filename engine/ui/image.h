// Pictures and plain areas of colour on a canvas.
#pragma once
#include "engine/ui/graphic.h"

class Sprite;

// Sliced: the borders of the sprite keep their size; without borders it is simply stretched. Tiled: repeated in its own size.
ENUM(ImageType, Sliced, Tiled, Filled);
// Horizontal and Vertical fill from `fillOrigin`; Radial sweeps around the middle and begins there.
ENUM(FillMethod, Horizontal, Vertical, Radial);

class Image final : public Graphic {
public:
    Ref<Sprite> sprite;                                   // without: an area of colour
    ImageType type = ImageType::Sliced;
    bool preserveAspect = false;                          // fits the sprite into the rectangle instead of stretching it
    float borderScale = 1;                                // a factor for the size of the sprite's borders or tiles

    FillMethod fillMethod = FillMethod::Horizontal;
    Align fillOrigin = Align::Left;                       // the side where it begins: left, right, top or bottom
    bool fillClockwise = true;
    float fillAmount = 1;                                 // 0 to 1

    void SetNativeSize();                                 // gives the rectangle the size of the sprite
    void Build(FlatMesh& mesh, const PixelGrid& grid) override;
    Vec2 PreferredSize(float width) const override;
    void Describe(Fields& f);
private:
    void FillRadially(FlatMesh& mesh) const;
};

// A texture or a part of it: if the texture repeats, a moving `uv` scrolls it.
class RawImage final : public Graphic {
public:
    Ref<Texture> texture;
    Rect uv{0, 0, 1, 1};                                // from the lower left corner
    void Build(FlatMesh& mesh, const PixelGrid& grid) override;
    Vec2 PreferredSize(float width) const override;
    void Describe(Fields& f);
};
