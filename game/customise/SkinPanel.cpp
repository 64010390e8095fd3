#include "game/customise/SkinPanel.h"
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/Tween.h"

namespace {
constexpr float SelectedScale = 1.12f, GrowTime = 0.15f;
constexpr Color SelectedColor{1, 1, 1, 1}, UnselectedColor{0.85f, 0.85f, 0.85f, 1};
}

COMPONENT(SkinPanel)

void SkinPanel::SetSelected(bool selected, bool instant) {
    EntityItemPanel::SetSelected(selected);
    const Color color = selected ? SelectedColor : UnselectedColor;
    if (iconImage) iconImage->color = color;
    if (nameText) nameText->color = color;

    StopRoutine(_growing);
    const Vec3 from = gameObject->LocalScale(), to = Vec3{1, 1, 1} * (selected ? SelectedScale : 1);
    if (instant || !IsActiveAndEnabled()) gameObject->SetLocalScale(to);
    else _growing = StartRoutine(TweenSteps(GrowTime, [this, from, to](float t) { gameObject->SetLocalScale(Lerp(from, to, Clamp01(t))); }, true));
}
