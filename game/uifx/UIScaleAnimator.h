// Moves the scale of its own object: to another size, with a punch, or in from small. One animation at a time, on real time.
#pragma once
#include "engine/scene/component.h"
#include <functional>

class CanvasGroup;

class UIScaleAnimator final : public Component {
public:
    using Callback = std::function<void()>;
    Vec3 BaseScale{1, 1, 1};                              // the scale at rest. It is taken from the object when this is created

    bool IsAnimating() const { return _animating; }
    void TransitionTo(float multiplier, float duration);  // `multiplier` is a factor for the base scale
    // These call back exactly once: when they end, or when another animation replaces or cancels them.
    void Punch(float punchScale, float duration, Callback onComplete = {});
    void PlayEntrance(float fromScale, float duration, float delay = 0, CanvasGroup* fadeGroup = nullptr, Callback onComplete = {});
    void Cancel(bool invokeComplete = true);              // leaves the scale as it is
    void ResetToBase(bool invokeComplete = true);

    void Awake() override;
    void OnDisable() override { if (IsAnimating()) Finish(); }   // so that it has its final size when it is shown again
private:
    Routine Transition(float duration);
    Routine PlayPunch(float punchScale, float duration);
    Routine Enter(float fromScale, float duration, float delay);
    void Run(Routine animation, float endsAt = 1);
    void Finish();                                        // goes to its end at once
    void Complete();

    RoutineHandle _activeRoutine;
    bool _animating = false;
    float _endsAt = 1;                                    // a factor for the base scale
    Ref<CanvasGroup> _activeFadeGroup;                    // fades in with the object
    Callback _onComplete;
};
