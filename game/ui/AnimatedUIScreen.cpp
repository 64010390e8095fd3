#include "game/ui/AnimatedUIScreen.h"
#include "engine/ui/canvas.h"
#include "game/ui/UIAnimator.h"
#include <algorithm>

void AnimatedUIScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(panelRect, animationConfig);
}

void AnimatedUIScreen::Awake() {
    UIScreen::Awake();
    animTarget = panelRect ? panelRect.get() : RectTransform::Need(gameObject);
    _usualScale = animTarget->gameObject->LocalScale();
    _usualPlace = animTarget->AnchoredPosition();
}

// ---- show ----

void AnimatedUIScreen::OnShow() {
    _onHidden = nullptr;
    StopRoutine(animCoroutine);
    PutBack();
    gameObject->SetActive(true);
    UIAnimationType type = animationConfig ? animationConfig->show.type : UIAnimationType::None;
    if (type != UIAnimationType::FadeScale && type != UIAnimationType::Alpha) canvasGroup->alpha = 1;
    SetTouchable(true);                                   // an interrupted hide may have switched it off
}

void AnimatedUIScreen::PlayShowAnimationIfConfigured() {
    if (_hiding) return;                                  // it was hidden again by its own OnOpen
    if (!animationConfig || animationConfig->show.type == UIAnimationType::None) return OnShowCompleted();
    StopRoutine(animCoroutine);
    animCoroutine = StartRoutine(Show());
}

Routine AnimatedUIScreen::Show() {
    if (const float unseen = unseenTime + animationConfig->show.delay; unseen > 0) {
        canvasGroup->alpha = 0;
        canvasGroup->interactable = false;
        co_await RealSeconds(unseen);
        canvasGroup->alpha = 1;                           // not every animation sets these
        canvasGroup->interactable = true;
    }
    co_await PlayAnimation(&animationConfig->show);
    SetTouchable(true);
    OnShowCompleted();
}

// ---- hide ----

void AnimatedUIScreen::HideWithAnimation(std::function<void()> onComplete, const ScreenArgs& args) {
    auto both = [earlier = std::move(_onHidden), later = std::move(onComplete)] {
        if (earlier) earlier();
        if (later) later();
    };
    _onHidden = std::move(both);
    _hideArgs = args;
    StopRoutine(animCoroutine);
    _hiding = true;
    bool animated = animationConfig && animationConfig->hide.type != UIAnimationType::None && gameObject->ActiveInHierarchy();
    if (animated) animCoroutine = StartRoutine(Hide());
    else FinishHide();
}

// It closes from where it is, as it may still be opening.
Routine AnimatedUIScreen::Hide() {
    UIAnimationSettings hide = animationConfig->hide;
    const Vec3 scale = animTarget->gameObject->LocalScale();
    hide.scaleFrom = {std::min(hide.scaleFrom.x, scale.x), std::min(hide.scaleFrom.y, scale.y)};
    hide.fromAlpha = std::min(hide.fromAlpha, canvasGroup->alpha);
    co_await PlayAnimation(&hide);
    FinishHide();
}

// It may open in another way than it closes, and may have been closed while it opened.
void AnimatedUIScreen::PutBack() {
    if (!std::exchange(_hiding, false) || !animTarget) return;   // without one, it was never shown
    animTarget->gameObject->SetLocalScale(_usualScale);
    animTarget->SetAnchoredPosition(_usualPlace);
}

void AnimatedUIScreen::FinishHide() {
    PutBack();
    auto done = std::exchange(_onHidden, nullptr);
    ScreenArgs args = std::exchange(_hideArgs, {});
    OnHide(args);
    OnHideCompleted();
    if (done) done();
}

void AnimatedUIScreen::OnDisable() { if (_hiding) FinishHide(); }

// ---- both ----

Routine AnimatedUIScreen::PlayAnimation(const UIAnimationSettings* s) {
    if (s->blockInput) canvasGroup->interactable = false;
    if (s->delay > 0 && _hiding) co_await RealSeconds(s->delay);   // Show has waited already
    if (s->blockInput) canvasGroup->blocksRaycasts = !_hiding;   // touches reach the screen below only once this one fades
    Ref<RectTransform> rect = animTarget;
    const Curve* curve = &s->curve;
    float duration = customDuration > 0 ? customDuration : s->duration;
    Routine tween;
    switch (s->type) {
        case UIAnimationType::ScaleY: tween = UIAnimator::AnimateScaleY(rect, s->scaleFrom.y, s->scaleTo.y, duration, {}, curve); break;
        case UIAnimationType::ScaleXY: tween = UIAnimator::AnimateScaleXY(rect, s->scaleFrom, s->scaleTo, duration, {}, curve); break;
        case UIAnimationType::FadeScale: {
            float from = s->scaleFrom.x == 0 ? 0.01f : s->scaleFrom.x, to = s->scaleTo.x == 0 ? 1 : s->scaleTo.x;
            tween = UIAnimator::AnimateFadeScale(canvasGroup, rect, from, to, s->fromAlpha, s->toAlpha, duration, {}, curve);
            break;
        }
        case UIAnimationType::SlideY: tween = UIAnimator::AnimateSlideY(rect, s->fromY, s->toY, duration, {}, curve); break;
        case UIAnimationType::Alpha: tween = UIAnimator::AnimateAlpha(canvasGroup, s->fromAlpha, s->toAlpha, duration, {}, curve); break;
        case UIAnimationType::MoveBy: tween = UIAnimator::AnimateMoveBy(rect, s->moveDelta, duration, {}, curve); break;
        case UIAnimationType::None: co_return;
    }
    co_await std::move(tween);
}
