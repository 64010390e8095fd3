#include "game/menus/LevelSelectAnimations.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "game/core/Tween.h"
#include "game/menus/LevelPanel.h"
#include "game/ui/UIAnimator.h"
#include "game/uifx/UIPulse.h"

static constexpr float ShortestTime = 0.05f, PanelStartScale = 0.6f;

COMPONENT(LevelSelectAnimations)
void LevelSelectAnimations::Describe(Fields& f) {
    FIELDS(buttonsPanel, buttonsSlideOffsetY, buttonsSlideDuration, buttonsSlideCurve, titleGroup, titleFadeDuration, titleFadeCurve,
           panelShowDuration, panelStagger, panelShowCurve);
}

void LevelSelectAnimations::CachePositions() {
    LayoutNow(gameObject);
    if (buttonsPanel) _buttonsTargetPos = buttonsPanel->AnchoredPosition();
}

void LevelSelectAnimations::PlayShowAnimations() {
    PlayButtonsSlide();
    PlayTitleFade();
}

void LevelSelectAnimations::PlayButtonsSlide() {
    if (!buttonsPanel) return;
    StopRoutine(_buttonsSlideRoutine);
    const Vec2 below = _buttonsTargetPos - Vec2{0, std::abs(buttonsSlideOffsetY)};
    auto pulse = [this] {                                 // restarts all pulses at once, so that they stay in step
        std::vector<UIPulse*> pulses;
        buttonsPanel->gameObject->GetComponentsInChildren(pulses);
        for (UIPulse* each : pulses) if (each->Enabled()) each->StartPulse();
    };
    _buttonsSlideRoutine = StartRoutine(
        UIAnimator::AnimateMove(buttonsPanel, below, _buttonsTargetPos, std::max(buttonsSlideDuration, ShortestTime), pulse, &buttonsSlideCurve));
}

void LevelSelectAnimations::PlayTitleFade() {
    if (!titleGroup) return;
    StopRoutine(_titleFadeRoutine);
    _titleFadeRoutine = StartRoutine(UIAnimator::AnimateAlpha(titleGroup, 0, 1, std::max(titleFadeDuration, ShortestTime), {}, &titleFadeCurve));
}

void LevelSelectAnimations::AnimatePanels(std::span<const Ref<LevelPanel>> panels) {
    StopRoutine(_panelsAnimRoutine);
    _panelsAnimRoutine = StartRoutine(ShowPanels({panels.begin(), panels.end()}));
}

Routine LevelSelectAnimations::ShowPanels(std::vector<Ref<LevelPanel>> panels) {
    std::erase_if(panels, [](auto& panel) { return !panel; });
    for (auto& panel : panels) {
        panel->BeginEntrance();
        panel->gameObject->GetOrAddComponent<CanvasGroup>()->alpha = 0;
        panel->gameObject->SetLocalScale(Vec3{1, 1, 1} * PanelStartScale);
    }
    for (auto& panel : panels) {
        if (panel) StartRoutine(AnimateSinglePanel(panel, std::max(panelShowDuration, ShortestTime)));
        if (panelStagger > 0) co_await RealSeconds{panelStagger}; else co_await NextFrame();
    }
}

Routine LevelSelectAnimations::AnimateSinglePanel(Ref<LevelPanel> panel, float duration) {
    const Ref<CanvasGroup> group = panel->GetComponent<CanvasGroup>();
    const float from = panel->gameObject->LocalScale().x;
    auto step = [&](float t) {
        if (!panel) return false;                         // the panels were rebuilt
        float way = Along(panelShowCurve, Clamp01(t)), scale = Lerp(from, panel->RestScale(), way);
        panel->gameObject->SetLocalScale({scale, scale, 1});
        group->alpha = way;
        return true;
    };
    co_await TweenSteps(duration, step);
    if (step(1)) panel->CompleteEntrance();
}

void LevelSelectAnimations::StopAndReset() {
    StopAllRoutines();
    ResetToTargets();
}

void LevelSelectAnimations::ResetToTargets() {
    if (buttonsPanel) buttonsPanel->SetAnchoredPosition(_buttonsTargetPos);
    if (titleGroup) titleGroup->alpha = 1;
}
