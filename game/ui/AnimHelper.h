// Small tweens that run as routines of a component, on real time, so also while the game is paused or slowed.
//
//     _pop = AnimHelper::ScaleTo(this, icon, {1.2f, 1.2f, 1}, 0.2f, Ease::OutBack, [this] { Settle(); });
//
// Each gives the handle of its routine, or an empty one when runner or target is missing. A tween that is stopped leaves its
// target as it is and doesn't call back. Two tweens can change the same thing at once: stop the earlier one first.
#pragma once
#include "engine/scene/object.h"
#include "game/ui/Ease.h"
#include <functional>

class CanvasGroup;
class RectTransform;
class SpriteRenderer;

class AnimHelper {
public:
    using Ease = ::Ease;
    using Callback = std::function<void()>;

    // ---- size ----
    static RoutineHandle ScaleTo(Component* runner, GameObject* target, Vec3 to, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle Scale(Component* runner, GameObject* target, Vec3 from, Vec3 to, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle PunchScale(Component* runner, GameObject* target, float intensity = 0.2f, float duration = 0.3f, Callback onComplete = {});
    static RoutineHandle BounceScale(Component* runner, GameObject* target, Vec3 to, float duration = 0.4f, Callback onComplete = {});
    static RoutineHandle PopIn(Component* runner, GameObject* target, float duration = 0.35f, Callback onComplete = {});
    static RoutineHandle PopOut(Component* runner, GameObject* target, float duration = 0.25f, Callback onComplete = {});

    // ---- place and turn ----
    static RoutineHandle MoveTo(Component* runner, GameObject* target, Vec3 to, float duration, EasingFunction ease = nullptr, Callback onComplete = {}, bool worldSpace = false);
    static RoutineHandle Move(Component* runner, GameObject* target, Vec3 from, Vec3 to, float duration, EasingFunction ease = nullptr, Callback onComplete = {}, bool worldSpace = false);
    static RoutineHandle Shake(Component* runner, GameObject* target, float intensity = 0.1f, float duration = 0.3f, Callback onComplete = {});
    static RoutineHandle RotateTo(Component* runner, GameObject* target, Vec3 toEuler, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle PunchRotation(Component* runner, GameObject* target, float angle = 15, float duration = 0.3f, Callback onComplete = {});

    // ---- colour ----
    static RoutineHandle Fade(Component* runner, SpriteRenderer* target, float from, float to, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle Fade(Component* runner, CanvasGroup* target, float from, float to, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    template <class T> static RoutineHandle FadeIn(Component* runner, T* target, float duration = 0.3f, Callback onComplete = {}) { return Fade(runner, target, 0, 1, duration, nullptr, std::move(onComplete)); }
    template <class T> static RoutineHandle FadeOut(Component* runner, T* target, float duration = 0.3f, Callback onComplete = {}) { return Fade(runner, target, 1, 0, duration, nullptr, std::move(onComplete)); }
    static RoutineHandle ColorTo(Component* runner, SpriteRenderer* target, Color to, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle FlashColor(Component* runner, SpriteRenderer* target, Color flashColor, float duration = 0.2f, Callback onComplete = {});

    // ---- on a canvas ----
    static RoutineHandle UIMoveTo(Component* runner, RectTransform* target, Vec2 to, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle UIMove(Component* runner, RectTransform* target, Vec2 from, Vec2 to, float duration, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle UIShake(Component* runner, RectTransform* target, float intensity = 10, float duration = 0.3f, Callback onComplete = {});
    static RoutineHandle UISlideIn(Component* runner, RectTransform* target, Vec2 fromOffset, float duration = 0.3f, EasingFunction ease = nullptr, Callback onComplete = {});
    static RoutineHandle UISlideOut(Component* runner, RectTransform* target, Vec2 toOffset, float duration = 0.3f, EasingFunction ease = nullptr, Callback onComplete = {});

    // ---- anything ----
    static RoutineHandle Delay(Component* runner, float delay, Callback onComplete);
    static RoutineHandle DoOverTime(Component* runner, float duration, std::function<void(float)> onProgress, EasingFunction ease = nullptr, Callback onComplete = {});
};
