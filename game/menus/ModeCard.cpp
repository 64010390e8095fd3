#include "game/menus/ModeCard.h"
#include "engine/draw/material.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/achievements/AchievementDatabaseSO.h"
#include "game/core/calls.h"
#include "game/menus/GameModeCardPaletteSO.h"
#include "game/uifx/Tint.h"
#include "game/uifx/UIDenyShake.h"
#include "game/uifx/UIGradient.h"
#include "game/uifx/UIHoverPunch.h"
#include "game/uifx/UIScaleAnimator.h"
#include "game/uifx/UIScalePulse.h"

ASSET(ModeBadgeSO)
void ModeBadgeSO::Describe(Fields& f) { FIELDS(labelKey, displayName, backgroundColor, textColor, icon, animated); }

static constexpr float SettleTime = 0.18f;                // seconds from the pulse of the card in the middle to rest

COMPONENT(ModeCard)
void ModeCard::Describe(Fields& f) {
    CarouselItem::Describe(f);
    FIELDS(nameText, descriptionText, icon, lockOverlay, lockText, canvasGroup, badgeRoot, badgeLabel, badgeBackground, badgeIcon, statsContainer, statRowPrefab,
           highlightLabel, highlightValue, progressRoot, achievementCountText, nextAchievementText, achievementIconsContainer, achievementIconPrefab, achievementUnlockedColor,
           achievementLockedColor, achievementLockedMaterial, entranceDuration, entranceStartScale, centerPunchScale, centerPunchDuration, denyShake);
    FIELDS(backgroundGradients, primaryGradients, primaryImages, secondaryImages, frameImages, glowImages, dividerImages, iconTintImages, lockedOverlayImages, titleTexts, descriptionTexts,
           statLabelTexts, statValueTexts, lockedTexts);
}

void ModeCard::Awake() {
    CarouselItem::Awake();
    if (!denyShake) denyShake = GetComponent<UIDenyShake>();
}

// ---- what it shows ----

static void SetPicture(const Ref<Image>& image, const Ref<Sprite>& sprite) {   // none: hides the image
    if (!image) return;
    image->sprite = sprite;
    image->gameObject->SetActive(bool(sprite));
}

void ModeCard::Setup(const std::string& modeName, const std::string& description, const Ref<Sprite>& iconSprite, const std::string& lockedReason, bool unlocked) {
    _isUnlocked = unlocked;
    ClearStats();
    ClearAchievementIcons();
    SetText(nameText, modeName);
    SetText(descriptionText, description);
    SetPicture(icon, iconSprite);
    if (lockOverlay) lockOverlay->SetActive(!unlocked);
    if (!lockedReason.empty()) SetText(lockText, lockedReason);
}

void ModeCard::SetBadge(const ModeBadgeSO* badge) {
    if (!badgeRoot) return;
    badgeRoot->SetActive(badge);
    if (!badge) return;
    if (badgeLabel) {
        badgeLabel->text = Localize(badge->labelKey, badge->displayName);
        badgeLabel->color = badge->textColor;
    }
    if (badgeBackground) badgeBackground->color = badge->backgroundColor;
    SetPicture(badgeIcon, badge->icon);
}

void ModeCard::ClearStats() {
    for (auto& row : _statRows) if (row) Destroy(row->gameObject);
    _statRows.clear();
    SetText(highlightLabel, "");
    SetText(highlightValue, "");
}

void ModeCard::SetStats(const std::vector<ModeStatData>& entries) {
    ClearStats();
    if (statsContainer && statRowPrefab) {
        for (const ModeStatData& entry : entries) {
            _statRows.push_back(Instantiate(statRowPrefab.get(), statsContainer.get())->GetComponent<ModeStatRow>());
            _statRows.back()->Setup(entry);
        }
        return;
    }
    if (!entries.empty()) {
        SetText(highlightLabel, entries[0].Label);
        SetText(highlightValue, entries[0].Value);
    }
    if (progressRoot) progressRoot->SetActive(false);
}

void ModeCard::ClearAchievementIcons() {
    for (auto& each : _achievementIcons) if (each) Destroy(each.get());
    _achievementIcons.clear();
}

void ModeCard::SetAchievementDetails(const std::vector<Ref<AchievementDefinitionSO>>& definitions, const Completed& isCompleted) {
    ClearAchievementIcons();
    int completed = 0;
    const AchievementDefinitionSO* next = nullptr;
    for (auto& definition : definitions) {
        if (!definition) continue;
        const bool done = isCompleted && isCompleted(definition->id);
        completed += done;
        if (!done && !next) next = definition.get();
        if (!achievementIconsContainer || !achievementIconPrefab) continue;
        GameObject* shown = Instantiate(achievementIconPrefab.get(), achievementIconsContainer.get());
        _achievementIcons.push_back(shown);
        auto image = shown->GetComponentInChildren<Image>(true);   // true: also in inactive children
        if (definition->icon) image->sprite = definition->icon;
        const bool shines = done && definition->icon;
        image->color = shines ? achievementUnlockedColor : achievementLockedColor;
        if (!shines) image->material = achievementLockedMaterial;
    }
    SetText(nextAchievementText, next ? Localize(next->nameKey) + ": " + Localize(next->descriptionKey) : "");
    SetAchievements(completed, int(definitions.size()));
}

void ModeCard::SetAchievements(int completed, int total) { SetText(achievementCountText, std::to_string(completed) + "/" + std::to_string(total)); }

void ModeCard::ApplyPalette(const GameModeCardPaletteSO* palette) {
    if (!palette) return;
    Tint(primaryImages, palette->primary);
    Tint(secondaryImages, palette->secondary);
    Tint(frameImages, palette->frame);
    Tint(glowImages, palette->glow);
    Tint(dividerImages, palette->divider);
    Tint(iconTintImages, palette->icon);
    Tint(lockedOverlayImages, palette->lockedOverlay);
    Tint(titleTexts, palette->titleText);
    Tint(descriptionTexts, palette->descriptionText);
    Tint(statLabelTexts, palette->statLabelText);
    Tint(statValueTexts, palette->statValueText);
    Tint(lockedTexts, palette->lockedText);
    Tint(icon, palette->icon);
    Tint(lockText, palette->lockedText);
    for (auto& gradient : backgroundGradients) if (gradient) gradient->SetColors(palette->backgroundStart, palette->backgroundEnd, true);
    for (auto& gradient : primaryGradients) if (gradient) gradient->ApplyAccentColor(palette->primary);
    for (auto& row : _statRows) row->ApplyPalette(*palette);
}

// ---- how it moves ----

void ModeCard::PlayEntrance(float delay) {
    if (std::exchange(_entrancePlayed, true)) return;
    if (!scaleAnimator) {
        if (canvasGroup) canvasGroup->alpha = 1;
        return CompleteEntrance();
    }
    _entranceComplete = false;
    scaleAnimator->BaseScale = Vec3{1, 1, 1} * _carouselScale;
    scaleAnimator->PlayEntrance(entranceStartScale, entranceDuration, delay, canvasGroup.get(), [this] { CompleteEntrance(); });
}

void ModeCard::CompleteEntrance() {
    _entranceComplete = true;
    if (_isCentered) StartCenterEffects();
}

void ModeCard::StartCenterEffects() {
    auto breathe = [this] {
        if (!scalePulse || !_isCentered) return;
        scalePulse->BaseScale = _carouselScale;
        scalePulse->SetEnabled(true);
    };
    if (scaleAnimator) scaleAnimator->Punch(centerPunchScale, centerPunchDuration, breathe);
    else breathe();
    if (_isUnlocked) TriggerShimmer();
}

void ModeCard::SetCentered(bool centered) {
    if (std::exchange(_isCentered, centered) == centered) return;
    if (hoverPunch) hoverPunch->Suppressed = centered || scalePulse;
    if (centered) {
        if (_entrancePlayed && _entranceComplete) StartCenterEffects();
        return;
    }
    if (scalePulse) scalePulse->SetEnabled(false);
    if (scaleAnimator && _entranceComplete) scaleAnimator->TransitionTo(1, SettleTime);   // from wherever the pulse has got to
}

void ModeCard::PlayDenyFeedback() { if (denyShake) denyShake->Play(); }
