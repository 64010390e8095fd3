#include "game/cards/ModifierEntryComponent.h"
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/Logger.h"
#include "game/modifiers/GameplayModifierSO.h"
#include "game/uifx/UIScaleAnimator.h"

COMPONENT(ModifierEntryComponent)
void ModifierEntryComponent::Describe(Fields& f) { FIELDS(descriptionText, boostArrowImage, riskArrowImage); }

void ModifierEntryComponent::SetModifier(const GameplayModifierSO* modifier, Color boostColor, Color riskColor) {
    if (!modifier) return Logger::LogWarning("[ModifierEntry] Attempted to set null modifier", Tags::UI);
    if (!descriptionText) return Logger::LogError("[ModifierEntry] descriptionText is not assigned", Tags::UI);
    CurrentSentiment = modifier->sentiment;
    const bool isBoost = CurrentSentiment == ModifierSentiment::Positive;
    descriptionText->key = modifier->descriptionKey;
    descriptionText->color = isBoost ? boostColor : riskColor;
    auto show = [](const Ref<Image>& arrow, bool shown, Color color) {
        if (!arrow) return;
        arrow->gameObject->SetActive(shown);
        arrow->color = color;
    };
    show(boostArrowImage, isBoost, boostColor);
    show(riskArrowImage, !isBoost, riskColor);
    ActiveArrowImage = isBoost ? boostArrowImage : riskArrowImage;
}

void ModifierEntryComponent::PlayArrowPunch(float punchScale, float duration) {
    if (ActiveArrowImage) ActiveArrowImage->gameObject->GetOrAddComponent<UIScaleAnimator>()->Punch(punchScale, duration);
}
