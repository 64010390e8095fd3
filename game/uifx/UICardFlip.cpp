#include "game/uifx/UICardFlip.h"
#include "engine/scene/object.h"
#include "game/core/Tween.h"

COMPONENT(UICardFlip)
void UICardFlip::Describe(Fields& f) {
    FIELDS(front, back, flipDuration);
    SHOW(_isFlipped, _isFlipping);
}

void UICardFlip::Flip(float rotZ) {
    _isFlipping = true;
    _end = Quat::Euler({0, _isFlipped ? 0.f : 180.f, rotZ});
    if (!StartRoutine(Turn()) && _isFlipping) Finish();   // inactive: flips without an animation
}

Routine UICardFlip::Turn() {
    const Quat start = gameObject->Rotation();
    auto step = [&](float t) {
        t = Clamp01(t);
        gameObject->SetRotation(Quat::Lerp(start, _end, SmoothStep(t)));
        if (t >= 0.5f) ShowFace(!_isFlipped);
    };
    co_await TweenSteps(flipDuration, step, false);
    Finish();
}

void UICardFlip::ShowFace(bool backSide) {
    if (front) front->SetActive(!backSide);
    if (back) back->SetActive(backSide);
}

void UICardFlip::Finish() {
    StopAllRoutines();
    _isFlipping = false;
    _isFlipped = !_isFlipped;
    gameObject->SetRotation(_end);
    ShowFace(_isFlipped);
}
