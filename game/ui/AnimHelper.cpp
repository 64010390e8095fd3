#include "game/ui/AnimHelper.h"
#include "engine/base/random.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "game/ui/Tween.h"

namespace {
using Callback = AnimHelper::Callback;

// From one value to another: the exact end is written before the callback.
template <class T, class Write>
Routine Interpolate(T from, T to, float duration, EasingFunction ease, Callback onComplete, Write write) {
    write(from);
    auto step = [&](float t) { write(from + (to - from) * ease(Clamp01(t))); };
    co_await TweenSteps(duration, step);
    write(to);
    if (onComplete) onComplete();
}

// Out of the resting value and back to it. `step` gets the part of the time that is over.
template <class Step, class Rest> Routine ThereAndBack(float duration, Callback onComplete, Step step, Rest rest) {
    auto each = [&](float t) { step(t); };
    co_await TweenSteps(duration, each);
    rest();
    if (onComplete) onComplete();
}

template <class T, class Step> Routine TwoPhases(Ref<T> target, float first, float second, Callback onComplete, Step step) {
    auto there = [&](float t) { step(*target, 0, Clamp01(t)); };
    auto back = [&](float t) { step(*target, 1, Clamp01(t)); };
    co_await TweenSteps(first, there);
    co_await TweenSteps(second, back);
    step(*target, 1, 1.f);
    if (onComplete) onComplete();
}

Vec2 Jolt(float intensity) {
    float x = Random::Range(-intensity, intensity), y = Random::Range(-intensity, intensity);
    return {x, y};
}

Vec3 PlaceOf(const GameObject& o, bool worldSpace) { return worldSpace ? o.Position() : o.LocalPosition(); }
}

// ---- size ----

RoutineHandle AnimHelper::Scale(Component* runner, GameObject* target, Vec3 from, Vec3 to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    return runner->StartRoutine(Interpolate(from, to, duration, ease ? ease : Ease::OutQuad, std::move(onComplete), [o = Ref(target)](Vec3 v) { o->SetLocalScale(v); }));
}
RoutineHandle AnimHelper::ScaleTo(Component* runner, GameObject* target, Vec3 to, float duration, EasingFunction ease, Callback onComplete) {
    return Scale(runner, target, target ? target->LocalScale() : Vec3{}, to, duration, ease, std::move(onComplete));
}
RoutineHandle AnimHelper::BounceScale(Component* runner, GameObject* target, Vec3 to, float duration, Callback onComplete) {
    return ScaleTo(runner, target, to, duration, Ease::OutElastic, std::move(onComplete));
}
RoutineHandle AnimHelper::PopIn(Component* runner, GameObject* target, float duration, Callback onComplete) {
    return Scale(runner, target, {}, target ? target->LocalScale() : Vec3{}, duration, Ease::OutBack, std::move(onComplete));
}
RoutineHandle AnimHelper::PopOut(Component* runner, GameObject* target, float duration, Callback onComplete) {
    return ScaleTo(runner, target, {}, duration, Ease::InBack, std::move(onComplete));
}
RoutineHandle AnimHelper::PunchScale(Component* runner, GameObject* target, float intensity, float duration, Callback onComplete) {
    if (!runner || !target) return {};
    Vec3 base = target->LocalScale(), punch = base * (1 + intensity);
    float first = 0.4f * duration;
    return runner->StartRoutine(TwoPhases(Ref(target), first, duration - first, std::move(onComplete), [=](GameObject& o, int phase, float t) {
        o.SetLocalScale(phase == 0 ? Lerp(base, punch, Ease::OutQuad(t)) : t == 1 ? base : Lerp(punch, base, Ease::OutBounce(t)));
    }));
}

// ---- place and turn ----

RoutineHandle AnimHelper::Move(Component* runner, GameObject* target, Vec3 from, Vec3 to, float duration, EasingFunction ease, Callback onComplete, bool worldSpace) {
    if (!runner || !target) return {};
    return runner->StartRoutine(Interpolate(from, to, duration, ease ? ease : Ease::OutQuad, std::move(onComplete),
        [o = Ref(target), worldSpace](Vec3 v) { if (worldSpace) o->SetPosition(v); else o->SetLocalPosition(v); }));
}
RoutineHandle AnimHelper::MoveTo(Component* runner, GameObject* target, Vec3 to, float duration, EasingFunction ease, Callback onComplete, bool worldSpace) {
    return Move(runner, target, target ? PlaceOf(*target, worldSpace) : Vec3{}, to, duration, ease, std::move(onComplete), worldSpace);
}
RoutineHandle AnimHelper::Shake(Component* runner, GameObject* target, float intensity, float duration, Callback onComplete) {
    if (!runner || !target) return {};
    Vec3 base = target->LocalPosition();
    Ref o = target;
    return runner->StartRoutine(ThereAndBack(duration, std::move(onComplete), [=](float t) { o->SetLocalPosition(base + Vec3{Jolt(intensity) * (1 - t)}); },
                                             [=] { o->SetLocalPosition(base); }));
}
RoutineHandle AnimHelper::RotateTo(Component* runner, GameObject* target, Vec3 toEuler, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    if (!ease) ease = Ease::OutQuad;
    Quat from = target->LocalRotation(), to = Quat::Euler(toEuler);
    Ref o = target;
    return runner->StartRoutine(ThereAndBack(duration, std::move(onComplete), [=](float t) { o->SetLocalRotation(Quat::Lerp(from, to, ease(Clamp01(t)))); },
                                             [=] { o->SetLocalRotation(to); }));
}
RoutineHandle AnimHelper::PunchRotation(Component* runner, GameObject* target, float angle, float duration, Callback onComplete) {
    if (!runner || !target) return {};
    Quat base = target->LocalRotation();
    Ref o = target;
    return runner->StartRoutine(ThereAndBack(duration, std::move(onComplete), [=](float t) { o->SetLocalRotation(base * Quat::Angle((1 - t) * (angle * std::sin(t * Pi)))); },
                                             [=] { o->SetLocalRotation(base); }));
}

// ---- colour ----

RoutineHandle AnimHelper::Fade(Component* runner, SpriteRenderer* target, float from, float to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    return runner->StartRoutine(Interpolate(from, to, duration, ease ? ease : Ease::Linear, std::move(onComplete),
        [s = Ref(target), color = target->color](float alpha) { s->color = color.WithAlpha(alpha); }));
}
RoutineHandle AnimHelper::Fade(Component* runner, CanvasGroup* target, float from, float to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    return runner->StartRoutine(Interpolate(from, to, duration, ease ? ease : Ease::Linear, std::move(onComplete), [g = Ref(target)](float alpha) { g->alpha = alpha; }));
}
RoutineHandle AnimHelper::ColorTo(Component* runner, SpriteRenderer* target, Color to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    return runner->StartRoutine(Interpolate(target->color, to, duration, ease ? ease : Ease::Linear, std::move(onComplete), [s = Ref(target)](Color c) { s->color = c; }));
}
RoutineHandle AnimHelper::FlashColor(Component* runner, SpriteRenderer* target, Color flashColor, float duration, Callback onComplete) {
    if (!runner || !target) return {};
    Color base = target->color;
    return runner->StartRoutine(TwoPhases(Ref(target), duration * 0.5f, duration * 0.5f, std::move(onComplete), [=](SpriteRenderer& s, int phase, float t) {
        s.color = phase == 0 ? Lerp(base, flashColor, t) : t == 1 ? base : Lerp(flashColor, base, t);
    }));
}

// ---- on a canvas ----

RoutineHandle AnimHelper::UIMove(Component* runner, RectTransform* target, Vec2 from, Vec2 to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    return runner->StartRoutine(Interpolate(from, to, duration, ease ? ease : Ease::OutQuad, std::move(onComplete), [r = Ref(target)](Vec2 v) { r->SetAnchoredPosition(v); }));
}
RoutineHandle AnimHelper::UIMoveTo(Component* runner, RectTransform* target, Vec2 to, float duration, EasingFunction ease, Callback onComplete) {
    return UIMove(runner, target, target ? target->AnchoredPosition() : Vec2{}, to, duration, ease, std::move(onComplete));
}
RoutineHandle AnimHelper::UIShake(Component* runner, RectTransform* target, float intensity, float duration, Callback onComplete) {
    return Shake(runner, target ? target->gameObject : nullptr, intensity, duration, std::move(onComplete));   // the anchored position is the local one
}
RoutineHandle AnimHelper::UISlideIn(Component* runner, RectTransform* target, Vec2 fromOffset, float duration, EasingFunction ease, Callback onComplete) {
    Vec2 home = target ? target->AnchoredPosition() : Vec2{};
    return UIMove(runner, target, home + fromOffset, home, duration, ease ? ease : Ease::OutCubic, std::move(onComplete));
}
RoutineHandle AnimHelper::UISlideOut(Component* runner, RectTransform* target, Vec2 toOffset, float duration, EasingFunction ease, Callback onComplete) {
    Vec2 home = target ? target->AnchoredPosition() : Vec2{};
    return UIMove(runner, target, home, home + toOffset, duration, ease ? ease : Ease::InCubic, std::move(onComplete));
}

// ---- anything ----

static Routine WaitAndCall(float delay, AnimHelper::Callback onComplete) {
    co_await RealSeconds(delay);
    if (onComplete) onComplete();
}
RoutineHandle AnimHelper::Delay(Component* runner, float delay, Callback onComplete) {
    return runner ? runner->StartRoutine(WaitAndCall(delay, std::move(onComplete))) : RoutineHandle();
}

RoutineHandle AnimHelper::DoOverTime(Component* runner, float duration, std::function<void(float)> onProgress, EasingFunction ease, Callback onComplete) {
    if (!runner) return {};
    if (!ease) ease = Ease::Linear;
    auto progress = std::make_shared<std::function<void(float)>>(std::move(onProgress));
    return runner->StartRoutine(ThereAndBack(duration, std::move(onComplete), [=](float t) { if (*progress) (*progress)(ease(Clamp01(t))); },
                                             [=] { if (*progress) (*progress)(1); }));
}
