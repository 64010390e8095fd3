// Shifts and scales the picture of the graphic beside it.
#pragma once
#include "engine/ui/graphic.h"

class UIMaterialModifier final : public Component {
public:
    Vec2 UvOffset() const { return uvOffset; }
    Vec2 UvScale() const { return uvScale; }
    void SetUvOffset(Vec2 offset) { uvOffset = offset; Show(uvScale, uvOffset); }
    void SetUvScale(Vec2 scale) { uvScale = scale; Show(uvScale, uvOffset); }

    void OnEnable() override { Show(uvScale, uvOffset); }
    void OnDisable() override { Show({1, 1}, {}); }
    void Describe(Fields& f) { FIELDS(uvOffset, uvScale); }
private:
    void Show(Vec2 scale, Vec2 offset) {
        if (auto graphic = GetComponent<Graphic>()) graphic->block.SetVector("_MainTex_ST", Color{scale.x, scale.y, offset.x, offset.y});
    }
    Vec2 uvOffset, uvScale{1, 1};
};
