#include "game/ui/UIAnimationSettings.h"

void UIAnimationSettings::Describe(Fields& f) {
    FIELDS(type, duration, delay, blockInput, curve, scaleFrom, scaleTo, fromY, toY, fromAlpha, toAlpha, moveDelta);
}

UIAnimationSettings UIAnimationSettings::DefaultShow() {
    UIAnimationSettings s;
    s.duration = 0.25f;
    return s;
}
UIAnimationSettings UIAnimationSettings::DefaultHide() {
    UIAnimationSettings s;
    s.duration = 0.2f;
    std::swap(s.scaleFrom, s.scaleTo);
    std::swap(s.fromAlpha, s.toAlpha);
    return s;
}

ASSET(PanelAnimationConfigSO)
void PanelAnimationConfigSO::Describe(Fields& f) { FIELDS(show, hide); }
