#include "game/uifx/UIScalePulse.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"

COMPONENT(UIScalePulse)
void UIScalePulse::Describe(Fields& f) { FIELDS(amplitude, speed, lerpSpeed); }

void UIScalePulse::Update() {
    float aim = BaseScale + amplitude * (0.5f + 0.5f * float(std::sin(Time::realtime * speed)));
    float scale = Lerp(gameObject->LocalScale().x, aim, Clamp01(1 - std::exp(-lerpSpeed * Time::unscaledDeltaTime)));
    gameObject->SetLocalScale({scale, scale, 1});
}
