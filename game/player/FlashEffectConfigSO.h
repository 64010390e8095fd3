// How the character shows that it was hit, and that it can't be hurt for a while.
#pragma once
#include "engine/base/curve.h"
#include "game/core/SoundEventSO.h"

class FlashEffectConfigSO final : public Asset {
public:
    float duration = 0.15f;                               // seconds of the flash
    Color color;
    float amount = 1;
    Curve curve = Curve::EaseInOut(0, 1, 1, 0);           // its strength on the way
    Ref<SoundEventSO> flashSound;

    float blinkAlpha = 0.5f, blinkInterval = 0.2f;        // while it can't be hurt
    void Describe(Fields& f);
};
