#include "game/hud/HUDCollapseModule.h"
#include "engine/base/time.h"
#include "engine/ui/image.h"
#include "game/core/IPlayerController.h"
#include "game/core/Swing.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/run/GameplayManager.h"

COMPONENT(HUDCollapseModule)
void HUDCollapseModule::Describe(Fields& f) {
    FIELDS(gapFill, barRoot, warningIcon, dashHint, safeColor, warningColor, criticalColor, pulseSpeed, pulseMinAlpha);
    SHOW(_visible);
}

void HUDCollapseModule::Attach(GameplayManager* run) {
    _run = run;
    Show(false);
}

void HUDCollapseModule::Show(bool visible) {
    _visible = visible;
    if (barRoot) barRoot->SetActive(visible);
    if (dashHint) dashHint->SetActive(false);
}

void HUDCollapseModule::Update() {
    const CollapseChaser* chaser = _run ? &_run->collapseChaser : nullptr;
    bool active = chaser && chaser->IsActive();
    if (active != _visible) Show(active);
    if (!active) return;
    if (gapFill) {
        gapFill->fillAmount = chaser->NormalizedGap();
        gapFill->color = GetGapColor();
    }
    if (warningIcon) warningIcon->gameObject->SetActive(chaser->IsWarning());
    if (IPlayerController* player = _run->GetPlayer(); player && player->IsDashing()) _hasDashed = true;
    const bool canDash = _run->AllowsPlayerInput() && !GameplayModifierManager::Active(GameplayModifierType::NoDash);
    if (dashHint) {
        const bool isMirrored = GameplayModifierManager::Active(GameplayModifierType::MirrorMode);
        dashHint->SetActive(chaser->IsWarning() && !_hasDashed && canDash);
        dashHint->SetLocalScale({isMirrored ? -1.f : 1.f, 1, 1});   // a dash follows the road
    }
    if (warningIcon && chaser->IsCritical()) warningIcon->color.a = Lerp(pulseMinAlpha, 1.f, Swing(Time::unscaledTime * pulseSpeed * 2 * Pi));
}

Color HUDCollapseModule::GetGapColor() const {
    const CollapseChaser& chaser = _run->collapseChaser;
    const CollapseConfigSO& config = *chaser.CurrentConfig();
    if (chaser.IsCritical()) return criticalColor;
    if (chaser.IsWarning()) return Lerp(warningColor, criticalColor, InverseLerp(config.warningGap, config.criticalGap, chaser.Gap()));
    return Lerp(safeColor, warningColor, InverseLerp(config.startingGap, config.warningGap, chaser.Gap()));
}
