#include "game/uifx/UI3DPanel.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "game/core/Tween.h"
#include "game/uifx/Motion.h"

namespace {
constexpr float TiltDegrees = 30;                         // a tilt of 1 is this angle when the panel is really turned
constexpr float PerspectiveShift = 0.1f;                  // a factor for the panel's size, used when it isn't really turned
}

COMPONENT(UI3DPanel)
void UI3DPanel::Describe(Fields& f) {
    FIELDS(useFakePerspective, perspectiveX, perspectiveY, perspectiveStrength, useReal3DRotation, rotation, useLocalRotation, enableHoverLift,
           hoverLiftAmount, hoverScale, hoverSpeed, pressedScale, shadowTransform, hoverShadowOffset, hoverShadowAlpha, enableHoverTilt, maxTiltAmount);
}

void UI3DPanel::Awake() {
    _basePosition = gameObject->LocalPosition();
    _baseScale = gameObject->LocalScale();
    _perspective = {perspectiveX, perspectiveY};
    if (!shadowTransform) return;
    _baseShadowOffset = shadowTransform->Transform()->AnchoredPosition();
    _baseShadowAlpha = shadowTransform->color.a;
}

void UI3DPanel::Start() {
    Canvas* canvas = RectTransform::Need(gameObject)->GetCanvas();
    if (!canvas || !gameObject->Parent() || !gameObject->Parent()->GetComponent<LayoutGroup>()) return;
    LayoutNow(canvas->gameObject);                        // only now are all items of the group there
    _basePosition = gameObject->LocalPosition();
}

// ---- settings ----

void UI3DPanel::SetPerspective(float x, float y) {
    perspectiveX = Clamp(x, -1.f, 1.f);
    perspectiveY = Clamp(y, -1.f, 1.f);
}

template <class Write> static Routine Glide(float duration, Write write) {
    auto step = [&](float t) { write(SmoothStep(Clamp01(t))); };
    co_await TweenSteps(duration, step);
    write(1.f);
}
void UI3DPanel::AnimatePerspective(float targetX, float targetY, float duration) {
    const Vec2 from{perspectiveX, perspectiveY}, to{targetX, targetY};
    StopRoutine(_perspectiveGlide);
    _perspectiveGlide = StartRoutine(Glide(duration, [=, this](float t) { perspectiveX = Lerp(from.x, to.x, t); perspectiveY = Lerp(from.y, to.y, t); }));
}
void UI3DPanel::AnimateRotation(Vec3 targetRotation, float duration) {
    StopRoutine(_rotationGlide);
    _rotationGlide = StartRoutine(Glide(duration, [=, this, from = rotation](float t) { rotation = Lerp(from, targetRotation, t); }));
}

// ---- every frame ----

void UI3DPanel::Update() {
    const float part = Clamp01(Time::unscaledDeltaTime * hoverSpeed);
    const bool lifted = _hovered && !_pressed;
    _lift = Lerp(_lift, lifted && enableHoverLift ? hoverLiftAmount : 0, part);
    _scale = Lerp(_scale, _pressed ? pressedScale : lifted ? hoverScale : 1, part);

    Vec2 tilt, at;
    const RectTransform& rect = *RectTransform::Need(gameObject);
    if (_hovered && enableHoverTilt && rect.ScreenToLocal(Input::PointerPosition(), at)) {
        at = {at.x / std::max(rect.Width() / 2, 1.f), at.y / std::max(rect.Height() / 2, 1.f)};
        at = at / std::max(Length(at), 1.f);
        tilt = Vec2{at.x, -at.y} * maxTiltAmount;
    }
    _tilt = Lerp(_tilt, tilt, part);
    if (shadowTransform) MoveShadow(part);
    if (useReal3DRotation) ShowRealRotation();
    else if (useFakePerspective) {
        const Vec2 wanted = Vec2{perspectiveX, perspectiveY} + (_hovered && enableHoverTilt ? _tilt : Vec2{});
        _perspective = Lerp(_perspective, wanted, part);
        ShowFakePerspective();
    }
}

void UI3DPanel::MoveShadow(float part) {
    _shadow = Lerp(_shadow, _hovered ? 1.f : 0.f, part);
    shadowTransform->Transform()->SetAnchoredPosition(_baseShadowOffset + hoverShadowOffset * _shadow);
    shadowTransform->color.a = Lerp(_baseShadowAlpha, hoverShadowAlpha, _shadow);
}

void UI3DPanel::ShowRealRotation() {
    const Vec3 tilt = _hovered && enableHoverTilt ? Vec3{-_tilt.y, _tilt.x, 0} * TiltDegrees : Vec3{};
    const Quat turn = Quat::Euler(rotation + tilt);
    if (useLocalRotation) gameObject->SetLocalRotation(turn); else gameObject->SetRotation(turn);
    gameObject->SetLocalPosition(_basePosition - Vec3{0, 0, _lift});
    gameObject->SetLocalScale(_baseScale * _scale);
}

void UI3DPanel::ShowFakePerspective() {
    const RectTransform& rect = *RectTransform::Need(gameObject);
    const Vec2 p = _perspective * perspectiveStrength;
    gameObject->SetLocalScale({_baseScale.x * (1 - std::abs(p.x)) * _scale, _baseScale.y * (1 - std::abs(p.y)) * _scale, _baseScale.z});
    const Vec2 shift = p * rect.Size() * PerspectiveShift + Vec2{0, _lift};
    gameObject->SetLocalPosition(_basePosition + Vec3{shift});
}
