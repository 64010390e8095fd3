#include "game/uifx/UIScalePulse.h"
#include "engine/scene/object.h"
#include "game/core/Swing.h"
#include "game/uifx/Motion.h"

COMPONENT(UIScalePulse)
void UIScalePulse::Describe(Fields& f) { f.Add(false, "amplitude, speed, lerpSpeed, baseScale", amplitude, speed, lerpSpeed, BaseScale); }

void UIScalePulse::Update() {
    float scale = Lerp(gameObject->LocalScale().x, BaseScale + amplitude * Swing(Time::realtime * speed), Following(lerpSpeed));
    gameObject->SetLocalScale({scale, scale, 1});
}
