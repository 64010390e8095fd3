#include "game/uifx/UI3DButton.h"
#include "engine/ui/controls.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/ui/Ease.h"

namespace {
constexpr float MostTint = 0.3f;
constexpr float PopScale = 1.2f, HalfPop = 0.1f;          // seconds
constexpr float ShakeTime = 0.3f, ShakeSwings = 50, ShakeDegrees = 10;   // radians a second
}

COMPONENT(UI3DButton)
void UI3DButton::Describe(Fields& f) {
    FIELDS(rotation, backgroundLayer, contentLayer, highlightLayer, layerDepth, hoverScale, hoverDepthIncrease, hoverTint, pressScale, pressDepthDecrease,
           animationSpeed, hoverCurve, hoverSound, clickSound);
}

void UI3DButton::Awake() {
    _button = GetComponent<Button>();
    _image = GetComponent<Graphic>();
    if (_image) _imageColor = _image->color;
    _baseScale = gameObject->LocalScale();
    gameObject->SetLocalRotation(Quat::Euler(rotation));
    SetDepth(layerDepth);
}

void UI3DButton::SetDepth(float depth) {
    auto put = [](const Ref<GameObject>& layer, float z) { if (layer) layer->SetLocalPosition({layer->LocalPosition().xy(), z}); };
    put(backgroundLayer, depth);
    put(contentLayer, 0);
    put(highlightLayer, -depth);
}

bool UI3DButton::IsInteractable() const { return !_button || _button->IsInteractable(); }

void UI3DButton::OnPointerEnter(const PointerEvent&) {
    if (!IsInteractable()) return;
    _hovered = true;
    PlaySfx(hoverSound.get());
}
void UI3DButton::OnPointerDown(const PointerEvent&) {
    if (!IsInteractable()) return;
    _pressed = true;
    PlaySfx(clickSound.get());
}

void UI3DButton::OnDisable() {
    _hovered = _pressed = false;
    gameObject->SetLocalRotation(Quat::Euler(rotation));  // an interrupted shake may have left it turned
}

void UI3DButton::Update() {
    if (!IsInteractable()) _hovered = _pressed = false;
    const float step = Time::unscaledDeltaTime * animationSpeed;
    _hover = MoveTowards(_hover, _hovered, step);
    _press = MoveTowards(_press, _pressed, step * 2);

    const float hover = hoverCurve.Evaluate(_hover), part = Clamp01(hover);
    gameObject->SetLocalScale(_baseScale * Lerp(Lerp(1.f, hoverScale, part), pressScale, _press));
    SetDepth(layerDepth * Lerp(Lerp(1.f, hoverDepthIncrease, part), pressDepthDecrease, _press));
    if (_image) _image->color = Lerp(_imageColor, hoverTint, Clamp01(hover * MostTint));
}

void UI3DButton::PlayPopAnimation() { StartRoutine(Pop()); }
void UI3DButton::PlayShakeAnimation() { StartRoutine(Shake()); }

// Routines run after Update, so this size replaces the one that is set there.
Routine UI3DButton::Pop() {
    const Vec3 from = gameObject->LocalScale(), top = _baseScale * PopScale;
    auto grow = [&](float t) { gameObject->SetLocalScale(Lerp(from, top, Ease::OutQuad(Clamp01(t)))); };
    auto shrink = [&](float t) { gameObject->SetLocalScale(Lerp(top, _baseScale, std::min(t * t, 1.f))); };
    co_await TweenSteps(HalfPop, grow);
    co_await TweenSteps(HalfPop, shrink);
    gameObject->SetLocalScale(_baseScale);
}

Routine UI3DButton::Shake() {
    auto step = [&](float t) {
        const float way = std::sin(ShakeSwings * t * ShakeTime) * ShakeDegrees * std::max(1 - t, 0.f);
        gameObject->SetLocalRotation(Quat::Euler(rotation + Vec3{0, 0, way}));
    };
    co_await TweenSteps(ShakeTime, step);
    gameObject->SetLocalRotation(Quat::Euler(rotation));
}
