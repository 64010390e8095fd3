#include "game/uifx/SoftMaskForUI.h"
#include "engine/draw/material.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

COMPONENT(SoftMaskForUI)
void SoftMaskForUI::Describe(Fields& f) { FIELDS(maskTexture, softness, softMaskShader); }

void SoftMaskForUI::UpdateMask() {
    OnDisable();
    if (!softMaskShader) softMaskShader = Shader::Find("UI/SoftMask");
    if (!softMaskShader) return;
    if (!_look) _look.reset(Material::Create());
    _look->shader = softMaskShader;
    const RectTransform& mask = *RectTransform::Need(gameObject);
    if (Canvas* canvas = mask.GetCanvas()) LayoutNow(canvas->gameObject);   // as it begins, layout groups haven't placed anything yet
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
        graphic->material = _look.get();
        graphic->block.SetVector("_MaskRect", Color{low.x, low.y, high.x, high.y});
        graphic->block.SetFloat("_Softness", softness);
        graphic->block.SetTexture("_MaskTex", maskTexture.get());
    }
}

void SoftMaskForUI::OnDisable() {
    for (auto& masked : _graphics) if (masked.graphic) masked.graphic->material = masked.own;
    _graphics.clear();
}
