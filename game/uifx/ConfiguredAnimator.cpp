#include "game/uifx/ConfiguredAnimator.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"

namespace Animation {

COMPONENT(TransformAnimator)
COMPONENT(SpriteAnimator)
COMPONENT(UIAnimator)
void ConfiguredAnimator::Describe(Fields& f) { FIELDS(config, target, playOnEnable, playOnStart); }

void ConfiguredAnimator::Awake() { SetTarget(target ? target.get() : gameObject); }

void ConfiguredAnimator::SetTarget(GameObject* newTarget) {
    target = newTarget;
    if (target) Remember();
}

void ConfiguredAnimator::Remember() {
    _initialScale = target->LocalScale();
    _initialPosition = target->LocalPosition();
    _initialRotation = target->LocalRotation();
}

void ConfiguredAnimator::ResetToInitial() {
    Stop();
    if (!target) return;
    target->SetLocalScale(_initialScale);
    target->SetLocalPosition(_initialPosition);
    target->SetLocalRotation(_initialRotation);
}

// ---- playing ----

void ConfiguredAnimator::Play() {
    if (!config || !target) return;
    if (_putBack) _putBack();
    Stop();
    if (config->delay > 0) Hold(AnimHelper::Delay(this, config->delay, [this] { ExecuteAnimation(); }));
    else ExecuteAnimation();
}

void ConfiguredAnimator::Stop() {
    StopRoutine(_currentAnimation);
    _putBack = {};
}

void ConfiguredAnimator::OnDisable() {
    if (_putBack) _putBack();
    Stop();
}

void ConfiguredAnimator::ExecuteAnimation() {
    OnAnimationStart();
    _currentAnimation = {};
    _putBack = WayBack(config->animationType);
    Hold(Animate(*config, [this] { HandleComplete(); }));
    if (!IsPlaying()) _putBack = {};                      // nothing moves, as on an inactive object
}

void ConfiguredAnimator::HandleComplete() {
    _currentAnimation = {};
    _putBack = {};
    OnAnimationComplete();
    if (IsPlaying() || !config || !config->loop || !gameObject->ActiveInHierarchy()) return;   // playing: a handler has started the next one
    // Without a duration the next round starts a frame later.
    if (config->loopDelay > 0 || config->duration <= 0) Hold(AnimHelper::Delay(this, config->loopDelay, [this] { Play(); }));
    else Play();
}

ConfiguredAnimator::Callback ConfiguredAnimator::WayBack(AnimationType type) const {
    const Ref o = target;
    switch (type) {
        case AnimationType::PunchScale: case AnimationType::PopIn: return [o, size = o->LocalScale()] { if (o) o->SetLocalScale(size); };
        case AnimationType::PunchRotation: return [o, turn = o->LocalRotation()] { if (o) o->SetLocalRotation(turn); };
        case AnimationType::Shake: case AnimationType::UIShake: case AnimationType::UISlideIn:
            return [o, place = o->LocalPosition()] { if (o) o->SetLocalPosition(place); };
        default: return {};
    }
}

// ---- what moves ----

RoutineHandle ConfiguredAnimator::Animate(const AnimationConfigSO& c, Callback then) {
    GameObject* o = target.get();
    const EasingFunction ease = c.GetEasingFunction();
    switch (c.animationType) {
        case AnimationType::ScaleTo: return AnimHelper::ScaleTo(this, o, c.targetScale, c.duration, ease, then);
        case AnimationType::PunchScale: return AnimHelper::PunchScale(this, o, c.punchIntensity, c.duration, then);
        case AnimationType::BounceScale: return AnimHelper::BounceScale(this, o, c.targetScale, c.duration, then);
        case AnimationType::PopIn: return AnimHelper::PopIn(this, o, c.duration, then);
        case AnimationType::PopOut: return AnimHelper::PopOut(this, o, c.duration, then);
        case AnimationType::MoveTo: return AnimHelper::MoveTo(this, o, c.targetPosition, c.duration, ease, then, !c.useLocalPosition);
        case AnimationType::Shake: return AnimHelper::Shake(this, o, c.shakeIntensity, c.duration, then);
        case AnimationType::RotateTo: return AnimHelper::RotateTo(this, o, c.targetRotation, c.duration, ease, then);
        case AnimationType::PunchRotation: return AnimHelper::PunchRotation(this, o, c.punchAngle, c.duration, then);
        default: return {};
    }
}

// ---- sprites ----

void SpriteAnimator::Remember() {
    ConfiguredAnimator::Remember();
    _spriteRenderer = GetComponent<SpriteRenderer>();
    if (_spriteRenderer) _initialColor = _spriteRenderer->color;
}

void SpriteAnimator::ResetToInitial() {
    ConfiguredAnimator::ResetToInitial();
    if (_spriteRenderer) _spriteRenderer->color = _initialColor;
}

RoutineHandle SpriteAnimator::Animate(const AnimationConfigSO& c, Callback then) {
    SpriteRenderer* sprite = _spriteRenderer.get();
    if (!sprite) return ConfiguredAnimator::Animate(c, then);
    const EasingFunction ease = c.GetEasingFunction();
    switch (c.animationType) {
        case AnimationType::FadeIn: return AnimHelper::FadeIn(this, sprite, c.duration, then);
        case AnimationType::FadeOut: return AnimHelper::FadeOut(this, sprite, c.duration, then);
        case AnimationType::FadeTo: return AnimHelper::Fade(this, sprite, sprite->color.a, c.targetAlpha, c.duration, ease, then);
        case AnimationType::ColorTo: return AnimHelper::ColorTo(this, sprite, c.targetColor, c.duration, ease, then);
        case AnimationType::FlashColor: return AnimHelper::FlashColor(this, sprite, c.flashColor, c.duration, then);
        default: return ConfiguredAnimator::Animate(c, then);
    }
}

ConfiguredAnimator::Callback SpriteAnimator::WayBack(AnimationType type) const {
    if (type != AnimationType::FlashColor || !_spriteRenderer) return ConfiguredAnimator::WayBack(type);
    return [sprite = _spriteRenderer, color = _spriteRenderer->color] { if (sprite) sprite->color = color; };
}

// ---- the canvas ----

void UIAnimator::Remember() {
    ConfiguredAnimator::Remember();
    _canvasGroup = GetComponent<CanvasGroup>();
    if (_canvasGroup) _initialAlpha = _canvasGroup->alpha;
}

void UIAnimator::ResetToInitial() {
    ConfiguredAnimator::ResetToInitial();
    if (_canvasGroup) _canvasGroup->alpha = _initialAlpha;
}

RoutineHandle UIAnimator::Animate(const AnimationConfigSO& c, Callback then) {
    RectTransform* rect = RectTransform::Need(target.get());
    CanvasGroup* group = _canvasGroup.get();
    const EasingFunction ease = c.GetEasingFunction();
    switch (c.animationType) {
        case AnimationType::FadeIn: return AnimHelper::FadeIn(this, group, c.duration, then);
        case AnimationType::FadeOut: return AnimHelper::FadeOut(this, group, c.duration, then);
        case AnimationType::FadeTo: return AnimHelper::Fade(this, group, group ? group->alpha : 0, c.targetAlpha, c.duration, ease, then);
        case AnimationType::UIMoveTo: return AnimHelper::UIMoveTo(this, rect, c.uiTargetPosition, c.duration, ease, then);
        case AnimationType::UIShake: return AnimHelper::UIShake(this, rect, c.uiShakeIntensity, c.duration, then);
        case AnimationType::UISlideIn: return AnimHelper::UISlideIn(this, rect, c.uiSlideOffset, c.duration, ease, then);
        case AnimationType::UISlideOut: return AnimHelper::UISlideOut(this, rect, c.uiSlideOffset, c.duration, ease, then);
        default: return ConfiguredAnimator::Animate(c, then);
    }
}

bool UIAnimator::Fades(AnimationType type) const { return config && config->animationType == type && gameObject->ActiveInHierarchy(); }
bool UIAnimator::IsVisible() const { return _canvasGroup && _canvasGroup->alpha > 0; }

void UIAnimator::Show(bool animate) {
    if (!_canvasGroup) return;
    OnAnimationComplete.Remove(this, &UIAnimator::DisableInteraction);   // left by a hide that this interrupts
    _canvasGroup->interactable = _canvasGroup->blocksRaycasts = true;
    if (animate && Fades(AnimationType::FadeIn)) Play();
    else _canvasGroup->alpha = 1;
}

void UIAnimator::Hide(bool animate) {
    if (!_canvasGroup) return;
    if (animate && Fades(AnimationType::FadeOut)) {
        OnAnimationComplete.Add(this, &UIAnimator::DisableInteraction);
        return Play();
    }
    _canvasGroup->alpha = 0;
    DisableInteraction();
}

void UIAnimator::DisableInteraction() {
    OnAnimationComplete.Remove(this, &UIAnimator::DisableInteraction);
    if (_canvasGroup) _canvasGroup->interactable = _canvasGroup->blocksRaycasts = false;
}
}
