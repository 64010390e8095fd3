#include "game/uifx/SoftMaskForUI.h"
#include "engine/draw/material.h"

COMPONENT(SoftMaskForUI)
void SoftMaskForUI::Describe(Fields& f) { FIELDS(maskTexture, softness); }

void SoftMaskForUI::UpdateMask() {
    OnDisable();
    static Shader* shader = Shader::Find("UI/SoftMask");
    if (!shader) return;
    static Material* look = Material::Create(shader);     // shared by all: what differs is set for each graphic
    const RectTransform& mask = *RectTransform::Need(gameObject);
    std::vector<Graphic*> all;
    gameObject->GetComponentsInChildren(all, true);
    for (Graphic* graphic : all) {
        const Rect area = graphic->Transform()->LocalRect();
        auto within = [&](Vec2 corner) -> Vec2 {          // the corner in parts of the graphic's rectangle
            const Vec3 at = graphic->gameObject->ToLocal(mask.WorldPoint(corner));
            return {(at.x - area.x) / area.width, (at.y - area.y) / area.height};
        };
        const Vec2 low = within({0, 0}), high = within({1, 1});
        _graphics.push_back({graphic, graphic->material});
        graphic->material = look;
        graphic->block.SetVector("_MaskRect", Color{low.x, low.y, high.x, high.y});
        graphic->block.SetFloat("_Softness", softness);
        if (maskTexture) graphic->block.SetTexture("_MaskTex", maskTexture.get());
    }
}

void SoftMaskForUI::OnDisable() {
    for (auto& masked : _graphics) if (masked.graphic) masked.graphic->material = masked.own;
    _graphics.clear();
}
