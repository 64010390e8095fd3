// Position, size and opacity of something on the canvas, which several effects blend together.
#pragma once
#include "engine/ui/canvas.h"

struct MoveScaleFade {
    Vec2 place, scale;
    float alpha;

    MoveScaleFade operator+(const MoveScaleFade& o) const { return {place + o.place, scale + o.scale, alpha + o.alpha}; }
    MoveScaleFade operator-(const MoveScaleFade& o) const { return {place - o.place, scale - o.scale, alpha - o.alpha}; }
    MoveScaleFade operator*(float f) const { return {place * f, scale * f, alpha * f}; }

    void Show(GameObject* o) const {
        RectTransform::Need(o)->SetAnchoredPosition(place);
        o->SetLocalScale({scale.x, scale.y, 1});
        o->GetOrAddComponent<CanvasGroup>()->alpha = alpha;
    }
};
