// Lets a bar grow from the left and go to the right, again and again, by what a clip shows of it. On real time.
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"

class RectMaskBarAnimator final : public Component {
public:
    Ref<ClipRect> rectMask;                               // none: the one beside it
    float startLeft = 0, startRight = 500, endLeft = 500; // what the clip cuts off: at the start, and on the left in the end
    float anim1Duration = 0.5f, anim2Duration = 0.5f, pauseBetween = 0.2f;

    void OnEnable() override {
        if (!rectMask) rectMask = GetComponent<ClipRect>();
        StartRoutine(BarAnimLoop());
    }
    void OnDisable() override { StopAllRoutines(); }
    void Describe(Fields& f) { FIELDS(rectMask, startLeft, startRight, endLeft, anim1Duration, anim2Duration, pauseBetween); }
private:
    void SetPadding(float left, float right) {
        if (!rectMask) return;
        rectMask->padding.left = left;
        rectMask->padding.right = right;
    }
    Routine BarAnimLoop() {
        auto grow = [this](float t) { SetPadding(startLeft, Lerp(startRight, 0.f, Clamp01(t))); };
        auto leave = [this](float t) { SetPadding(Lerp(startLeft, endLeft, Clamp01(t)), 0); };
        for (;;) {
            grow(0);
            co_await TweenSteps(anim1Duration, grow);
            co_await TweenSteps(anim2Duration, leave);
            leave(1);
            co_await RealSeconds{pauseBetween};
        }
    }
};
COMPONENT(RectMaskBarAnimator)
