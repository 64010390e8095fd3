// How a screen opens and closes.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"

ENUM(UIAnimationType, None, ScaleY, ScaleXY, FadeScale, SlideY, Alpha, MoveBy)

struct UIAnimationSettings {
    UIAnimationType type = UIAnimationType::ScaleY;
    float duration = 0.3f, delay = 0;                     // seconds of real time
    bool blockInput = true;                               // while it runs
    Curve curve = Curve::EaseInOut();
    Vec2 scaleFrom{1, 0}, scaleTo{1, 1};                  // ScaleY, ScaleXY; FadeScale takes x
    float fromY = 0, toY = 0;                             // SlideY
    float fromAlpha = 0, toAlpha = 1;                     // FadeScale, Alpha
    Vec2 moveDelta;                                       // MoveBy

    static UIAnimationSettings DefaultShow();             // grows out of a flat line
    static UIAnimationSettings DefaultHide();
    void Describe(Fields& f);
};

class PanelAnimationConfigSO final : public Asset {
public:
    UIAnimationSettings show = UIAnimationSettings::DefaultShow(), hide = UIAnimationSettings::DefaultHide();
    void Describe(Fields& f);
};
