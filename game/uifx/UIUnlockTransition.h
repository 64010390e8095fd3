// Unlocks something: the lock and what belongs to it fade out, then the object punches.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include <optional>

class CanvasGroup;

class UIUnlockTransition final : public Component {
public:
    void Play(bool animated);
    void ApplyImmediate();
    bool IsPlaying() const { return _playing; }
    Event<> OnMidpoint, OnComplete;                       // OnMidpoint: the lock is gone. OnComplete: the animation has ended
    void OnDisable() override;                            // it is unlocked when it is shown again
    void Describe(Fields& f);
private:
    Routine Transition();
    void Open();
    void Finish();
    void Settle();                                        // ends the animation, and a punch at the size before it
    float fadeDuration = 0.3f;
    std::vector<Ref<GameObject>> fadeOutTargets;
    float punchMultiplier = 1.12f, punchDuration = 0.25f;
    RoutineHandle _routine;
    bool _playing = false, _open = false;
    std::optional<Vec3> _restScale;                       // the size before the punch, during it
    std::vector<Ref<CanvasGroup>> _fading;                // these fade while the lock is still seen
};
