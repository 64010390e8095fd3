// How the level selection comes in: its buttons rise into place, its title fades in, and its panels pop up one after the other.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"
#include <span>

class CanvasGroup;
class LevelPanel;
class RectTransform;

class LevelSelectAnimations final : public Component {
public:
    void CachePositions();                                // notes where the buttons rest. It has to be called once, before anything moves
    void PlayShowAnimations();
    void AnimatePanels(std::span<const Ref<LevelPanel>> panels);
    void StopAndReset();                                  // puts the buttons and the title in their place at once
    void Describe(Fields& f);
private:
    void PlayButtonsSlide();
    void PlayTitleFade();
    void ResetToTargets();
    Routine ShowPanels(std::vector<Ref<LevelPanel>> panels);
    Routine AnimateSinglePanel(Ref<LevelPanel> panel, float duration);

    Ref<RectTransform> buttonsPanel;
    float buttonsSlideOffsetY = 500, buttonsSlideDuration = 0.45f;
    Ref<CanvasGroup> titleGroup;
    float titleFadeDuration = 0.35f;
    float panelShowDuration = 0.25f, panelStagger = 0.04f;   // panelStagger is the time between the beginnings of two panels
    Curve buttonsSlideCurve, titleFadeCurve, panelShowCurve;
    Vec2 _buttonsTargetPos;
    RoutineHandle _buttonsSlideRoutine, _titleFadeRoutine, _panelsAnimRoutine;
};
