// The dial that counts the revive offer down: a number, a ring that empties, and a punch at every tick. On real time.
#pragma once
#include "engine/scene/component.h"

class CanvasGroup;
class Image;
class RectTransform;
class Text;

class ContinueTimerPresentation final : public Component {
public:
    void ResetState();                                    // hides the dial, ready for its entrance
    void PlayEntrance();
    void SetTime(int seconds, float normalizedRemaining);
    void PlayTick(bool urgent);
    void SetUrgent(bool urgent);
    void StopAllPresentation();

    void Update() override;
    void OnDisable() override { StopAllPresentation(); }
    void Describe(Fields& f);

private:
    Ref<CanvasGroup> timerGroup;
    Ref<RectTransform> timerRoot, rotatingRing;
    Ref<Image> timerFillImage;
    Ref<Text> timerText;
    Color normalFillColor{0.05f, 0.95f, 1, 1}, urgentFillColor{1, 0.45f, 0.05f, 1};
    Color normalTextColor, urgentTextColor{1, 0.62f, 0.08f, 1};
    float entranceDuration = 0.32f, entranceStartScale = 0.65f;
    float tickPunchScale = 1.16f, urgentTickPunchScale = 1.08f, tickPunchDuration = 0.16f;
    bool rotateRing = true;
    float ringRotationSpeed = -45;                        // degrees per second

    RoutineHandle _fade, _scale;
};
