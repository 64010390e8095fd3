// Shifts and scales the picture of the graphic beside it.
#pragma once
#include "engine/scene/component.h"

class UIMaterialModifier final : public Component {
public:
    Vec2 UvOffset() const { return uvOffset; }
    Vec2 UvScale() const { return uvScale; }
    void SetUvOffset(Vec2 offset) { uvOffset = offset; Refresh(); }
    void SetUvScale(Vec2 scale) { uvScale = scale; Refresh(); }

    void OnEnable() override { Refresh(); }
    void OnDisable() override { Show({1, 1}, {}); }
    void Describe(Fields& f);
private:
    void Refresh() { if (IsActiveAndEnabled()) Show(uvScale, uvOffset); }
    void Show(Vec2 scale, Vec2 offset);
    Vec2 uvOffset, uvScale{1, 1};
};
