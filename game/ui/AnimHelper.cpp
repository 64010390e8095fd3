#include "game/ui/AnimHelper.h"
#include "engine/base/random.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"

namespace {
using Callback = AnimHelper::Callback;

// `step` gets the part of the time that is over, in the last frame perhaps more than 1; `finish` writes the exact end.
template <class Step, class Finish> Routine Play(float duration, Callback onComplete, Step step, Finish finish) {
    auto each = [&](float t) { step(t); };
    co_await TweenSteps(duration, each);
    finish();
    if (onComplete) onComplete();
}

template <class Out, class Back, class Finish>
Routine PlayOutAndBack(float outDuration, float backDuration, Callback onComplete, Out out, Back back, Finish finish) {
    auto eachOut = [&](float t) { out(Clamp01(t)); };
    auto eachBack = [&](float t) { back(Clamp01(t)); };
    co_await TweenSteps(outDuration, eachOut);
    co_await TweenSteps(backDuration, eachBack);
    finish();
    if (onComplete) onComplete();
}

// From one value to another.
template <class T, class Write>
RoutineHandle Change(Component* runner, T from, T to, float duration, EasingFunction ease, Callback onComplete, Write write) {
    auto step = [=](float t) { write(from + (to - from) * ease(Clamp01(t))); };
    return runner->StartRoutine(Play(duration, std::move(onComplete), step, [=] { write(to); }));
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
    auto write = [o = Ref(target)](Vec3 v) { o->SetLocalScale(v); };
    return Change(runner, from, to, duration, ease ? ease : Ease::OutQuad, std::move(onComplete), write);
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
    float outDuration = 0.4f * duration;
    Ref o = target;
    auto out = [=](float t) { o->SetLocalScale(Lerp(base, punch, Ease::OutQuad(t))); };
    auto back = [=](float t) { o->SetLocalScale(Lerp(punch, base, Ease::OutBounce(t))); };
    auto finish = [=] { o->SetLocalScale(base); };
    return runner->StartRoutine(PlayOutAndBack(outDuration, duration - outDuration, std::move(onComplete), out, back, finish));
}

// ---- place and turn ----

RoutineHandle AnimHelper::Move(Component* runner, GameObject* target, Vec3 from, Vec3 to, float duration, EasingFunction ease, Callback onComplete, bool worldSpace) {
    if (!runner || !target) return {};
    auto write = [o = Ref(target), worldSpace](Vec3 v) { if (worldSpace) o->SetPosition(v); else o->SetLocalPosition(v); };
    return Change(runner, from, to, duration, ease ? ease : Ease::OutQuad, std::move(onComplete), write);
}
RoutineHandle AnimHelper::MoveTo(Component* runner, GameObject* target, Vec3 to, float duration, EasingFunction ease, Callback onComplete, bool worldSpace) {
    return Move(runner, target, target ? PlaceOf(*target, worldSpace) : Vec3{}, to, duration, ease, std::move(onComplete), worldSpace);
}
RoutineHandle AnimHelper::Shake(Component* runner, GameObject* target, float intensity, float duration, Callback onComplete) {
    if (!runner || !target) return {};
    Vec3 base = target->LocalPosition();
    Ref o = target;
    auto step = [=](float t) { o->SetLocalPosition(base + Vec3{Jolt(intensity) * (1 - t)}); };
    return runner->StartRoutine(Play(duration, std::move(onComplete), step, [=] { o->SetLocalPosition(base); }));
}
RoutineHandle AnimHelper::RotateTo(Component* runner, GameObject* target, Vec3 toEuler, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    if (!ease) ease = Ease::OutQuad;
    Quat from = target->LocalRotation(), to = Quat::Euler(toEuler);
    Ref o = target;
    auto step = [=](float t) { o->SetLocalRotation(Quat::Lerp(from, to, ease(Clamp01(t)))); };
    return runner->StartRoutine(Play(duration, std::move(onComplete), step, [=] { o->SetLocalRotation(to); }));
}
RoutineHandle AnimHelper::PunchRotation(Component* runner, GameObject* target, float angle, float duration, Callback onComplete) {
    if (!runner || !target) return {};
    Quat base = target->LocalRotation();
    Ref o = target;
    auto step = [=](float t) { o->SetLocalRotation(base * Quat::Angle((1 - t) * (angle * std::sin(t * Pi)))); };
    return runner->StartRoutine(Play(duration, std::move(onComplete), step, [=] { o->SetLocalRotation(base); }));
}

// ---- colour ----

RoutineHandle AnimHelper::Fade(Component* runner, SpriteRenderer* target, float from, float to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    auto write = [s = Ref(target), color = target->color](float alpha) { s->color = color.WithAlpha(alpha); };
    return Change(runner, from, to, duration, ease ? ease : Ease::Linear, std::move(onComplete), write);
}
RoutineHandle AnimHelper::Fade(Component* runner, CanvasGroup* target, float from, float to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    auto write = [g = Ref(target)](float alpha) { g->alpha = alpha; };
    return Change(runner, from, to, duration, ease ? ease : Ease::Linear, std::move(onComplete), write);
}
RoutineHandle AnimHelper::ColorTo(Component* runner, SpriteRenderer* target, Color to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    auto write = [s = Ref(target)](Color c) { s->color = c; };
    return Change(runner, target->color, to, duration, ease ? ease : Ease::Linear, std::move(onComplete), write);
}
RoutineHandle AnimHelper::FlashColor(Component* runner, SpriteRenderer* target, Color flashColor, float duration, Callback onComplete) {
    if (!runner || !target) return {};
    Color base = target->color;
    Ref s = target;
    auto out = [=](float t) { s->color = Lerp(base, flashColor, t); };
    auto back = [=](float t) { s->color = Lerp(flashColor, base, t); };
    return runner->StartRoutine(PlayOutAndBack(duration / 2, duration / 2, std::move(onComplete), out, back, [=] { s->color = base; }));
}

// ---- on a canvas ----

RoutineHandle AnimHelper::UIMove(Component* runner, RectTransform* target, Vec2 from, Vec2 to, float duration, EasingFunction ease, Callback onComplete) {
    if (!runner || !target) return {};
    auto write = [r = Ref(target)](Vec2 v) { r->SetAnchoredPosition(v); };
    return Change(runner, from, to, duration, ease ? ease : Ease::OutQuad, std::move(onComplete), write);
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
    auto tell = [progress = std::make_shared<std::function<void(float)>>(std::move(onProgress))](float t) { if (*progress) (*progress)(t); };
    return runner->StartRoutine(Play(duration, std::move(onComplete), [=](float t) { tell(ease(Clamp01(t))); }, [=] { tell(1); }));
}
