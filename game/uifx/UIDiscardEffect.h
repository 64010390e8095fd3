// What is thrown away shrinks, shakes and fades: it is seen to its end also while the screen around it goes. On real time.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"
#include <functional>

class CanvasGroup;
class RectTransform;

class UIDiscardEffect final : public Component {
public:
    void Play(std::function<void()> onComplete = {});
    void Reset();                                         // back to where and how it was before
    bool IsPlaying() const { return bool(_routine); }
    void Awake() override;
    void Describe(Fields& f);
private:
    Routine Discard(std::function<void()> onComplete);
    Ref<CanvasGroup> targetGroup;                         // without both: those of its own object
    Ref<RectTransform> targetRect;
    float duration = 0.45f;
    Curve scaleCurve = Curve::EaseInOut(0, 1, 1, 0.6f), alphaCurve = Curve::EaseInOut(0, 1, 1, 0);
    float shakeAmplitude = 6, shakeFrequency = 22;        // canvas units; radians over the whole time

    RoutineHandle _routine;
    bool _discarded = false;                              // and not reset since
    Vec3 _restScale;
    Vec2 _restPlace;
};
