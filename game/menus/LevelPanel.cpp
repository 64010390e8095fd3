#include "game/menus/LevelPanel.h"
#include "engine/base/text.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/level/LevelInfoSO.h"
#include "game/ui/OptionalParts.h"
#include "game/uifx/MaterialDimController.h"
#include "game/uifx/PriceTag.h"
#include "game/uifx/Tint.h"
#include "game/uifx/UIDenyShake.h"
#include "game/uifx/UIHoverPunch.h"
#include "game/uifx/UIPulseVertical.h"
#include "game/uifx/UIScaleAnimator.h"
#include "game/uifx/UIScalePulse.h"
#include "game/uifx/UIUnlockTransition.h"

namespace {
constexpr float SelectionTime = 0.18f;                    // seconds in which it grows or shrinks
constexpr float EmptyStarAlpha = 0.4f;
}

COMPONENT(LevelPanel)
void LevelPanel::Describe(Fields& f) {
    CarouselItem::Describe(f);
    FIELDS(button, iconImage, numberText, nameText, priceText, lockIcon, selectedHighlight, newMark, cheer, stateColorTargets, frameColorTargets, doneColor, openColor,
           lockedColor, deselectScale, selectBaseScale, currencyMiniIcon, coinSprite, gemSprite, starImages, starFilledSprite, starEmptySprite,
           selectedDim, unselectedDim, lockedDim, materialDimController, denyShake, unlockTransition);
    SHOW(levelIndex, isUnlocked, isSelected);
}

void LevelPanel::Awake() {
    CarouselItem::Awake();
    if (!materialDimController) materialDimController = GetComponent<MaterialDimController>();
    if (!denyShake) denyShake = GetComponent<UIDenyShake>();
    if (!unlockTransition) unlockTransition = GetComponent<UIUnlockTransition>();
    if (unlockTransition) unlockTransition->OnMidpoint.Add(this, &LevelPanel::OnUnlockMidpoint);
    if (button) button->onClick.Add(this, &LevelPanel::OnPanelClicked);
    if (!materialDimController) return;
    materialDimController->Initialize();
    materialDimController->SetImmediate(lockedDim.saturation, lockedDim.value, lockedDim.emission);
}

// Levels that aren't selected are dimmed a little.
MaterialDimPreset LevelPanel::WantedDim() const {
    if (isUnlocked) return isSelected ? selectedDim : unselectedDim;
    auto between = [](float a, float b) { return (a + b) / 2; };
    if (!isSelected) return lockedDim;
    return {between(lockedDim.saturation, unselectedDim.saturation), between(lockedDim.value, unselectedDim.value), between(lockedDim.emission, unselectedDim.emission)};
}

void LevelPanel::Update() {
    if (!materialDimController) return;
    const MaterialDimPreset wanted = WantedDim();
    materialDimController->SetTarget(wanted.saturation, wanted.value, wanted.emission);
    materialDimController->Tick();
}

// ---- what it shows ----

void LevelPanel::Setup(int index, const LevelInfoSO& level, bool unlocked, bool selected) {
    levelIndex = index;
    isUnlocked = unlocked;
    if (iconImage) iconImage->sprite = level.icon;
    SetText(numberText, std::to_string(index + 1));
    if (nameText) nameText->key = level.LevelName();
    if (priceText) {
        priceText->gameObject->SetActive(!unlocked);
        priceText->Show(level);
        ShowAffordable(level.CanAfford());
    }
    if (currencyMiniIcon) {
        currencyMiniIcon->gameObject->SetActive(!unlocked);
        currencyMiniIcon->sprite = EqualsIgnoreCase(level.CurrencyId(), "coin") ? coinSprite : gemSprite;
    }
    SetShown(lockIcon, !unlocked);
    Tint(frameColorTargets, level.color);
    Tint(nameText, level.color);
    ShowState();
    SetSelected(selected);
}

void LevelPanel::ShowAffordable(bool affordable) {
    if (!priceText) return;
    if (auto pulse = priceText->GetComponent<UIScalePulse>()) pulse->SetEnabled(affordable);
    auto hop = lockIcon ? lockIcon->GetComponent<UIPulseVertical>() : nullptr;
    if (hop && affordable && !isUnlocked) hop->StartPulse();
    else if (hop) hop->StopPulse();
}

void LevelPanel::MarkAsNew(bool isNew) { SetShown(newMark, isNew); }

Color LevelPanel::StateColor() const { return IsDone() ? doneColor : isUnlocked ? openColor : lockedColor; }
void LevelPanel::ShowState() { Tint(stateColorTargets, StateColor()); }

void LevelPanel::SetStars(int earned, int max) {
    _earnedStars = earned;
    _maxStars = max;
    for (int i = 0; i < int(starImages.size()); i++) {
        Image* star = starImages[size_t(i)].get();
        if (!star) continue;
        star->gameObject->SetActive(isUnlocked && i < max);
        star->sprite = i < earned ? starFilledSprite : starEmptySprite;
        star->color.a = i < earned ? 1 : EmptyStarAlpha;
    }
    ShowState();
}

void LevelPanel::SetUnlocked(int earnedStars, int maxStars, bool animated) {
    if (std::exchange(isUnlocked, true)) return;
    _earnedStars = earnedStars;
    _maxStars = maxStars;
    if (unlockTransition) return unlockTransition->Play(animated);
    SetShown(lockIcon, false);
    if (priceText) priceText->gameObject->SetActive(false);
    if (currencyMiniIcon) currencyMiniIcon->gameObject->SetActive(false);
    OnUnlockMidpoint();
}
void LevelPanel::OnUnlockMidpoint() {
    SetStars(_earnedStars, _maxStars);
    SetShown(cheer, true);
    if (isSelected) TriggerShimmer();
}

void LevelPanel::OnPanelClicked() {
    if (isUnlocked) {
        TriggerShimmer();
        return OnClicked(levelIndex);
    }
    OnUnlockRequested(levelIndex);
    if (denyShake) denyShake->Play();
}

// ---- its size ----

void LevelPanel::SetSelected(bool selected) {
    bool changed = std::exchange(isSelected, selected) != selected;
    targetBaseScale = selected ? selectBaseScale : deselectScale;
    if (scalePulse) {
        scalePulse->BaseScale = RestScale();
        scalePulse->SetEnabled(selected && _entranceComplete);
    }
    if (hoverPunch) {
        hoverPunch->Suppressed = selected || scalePulse;
        hoverPunch->RestScale = RestScale();
    }
    if (changed && scaleAnimator && _entranceComplete && !(scalePulse && selected)) {   // the pulse sets the scale itself
        scaleAnimator->BaseScale = Vec3{1, 1, 1} * _carouselScale;
        scaleAnimator->TransitionTo(targetBaseScale, SelectionTime);
    }
    SetShown(selectedHighlight, selected);
    if (changed && selected && isUnlocked) TriggerShimmer();
}

void LevelPanel::BeginEntrance() {
    _entranceComplete = false;
    if (scalePulse) scalePulse->SetEnabled(false);
}
void LevelPanel::CompleteEntrance() {
    _entranceComplete = true;
    if (scalePulse) scalePulse->SetEnabled(isSelected);
}
