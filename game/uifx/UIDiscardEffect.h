// Shrinks, shakes and fades something that is thrown away, to the end even while the screen around it closes. On real time.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"
#include <functional>

class CanvasGroup;
class RectTransform;

class UIDiscardEffect final : public Component {
public:
    void Play(std::function<void()> onComplete = {});
    void Reset();                                         // puts the thing back to where and how it was
    bool IsPlaying() const { return bool(_routine); }
    void Awake() override;
    void Describe(Fields& f);
private:
    Routine Discard(std::function<void()> onComplete);
    Ref<CanvasGroup> targetGroup;                         // both default to those of its own object
    Ref<RectTransform> targetRect;
    float duration = 0.45f;
    Curve scaleCurve = Curve::EaseInOut(0, 1, 1, 0.6f), alphaCurve = Curve::EaseInOut(0, 1, 1, 0);
    float shakeAmplitude = 6, shakeFrequency = 22;        // canvas units; radians over the whole time

    RoutineHandle _routine;
    bool _discarded = false;                              // true until it is reset
    Vec3 _restScale;
    Vec2 _restPlace;
};
