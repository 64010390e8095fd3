#include "game/uifx/UIMaterialModifier.h"
#include "engine/ui/graphic.h"

COMPONENT(UIMaterialModifier)
void UIMaterialModifier::Describe(Fields& f) { FIELDS(uvOffset, uvScale); }

void UIMaterialModifier::Show(Vec2 scale, Vec2 offset) {
    if (auto graphic = GetComponent<Graphic>()) graphic->block.SetVector("_MainTex_ST", Color{scale.x, scale.y, offset.x, offset.y});
}
