#include "game/cards/ModifierSlotUI.h"
#include "engine/ui/canvas.h"
#include "game/cards/ModifierIconView.h"
#include "game/modifiers/ModifierSelectionConfigSO.h"
#include "game/uifx/UICardFlip.h"

static constexpr Vec2 Middle{0.5f, 0.5f}, TopLeftCorner{0, 1}, BottomRightCorner{1, 0};

COMPONENT(ModifierSlotUI)
void ModifierSlotUI::Describe(Fields& f) { FIELDS(iconTemplate, singleIconTemplate, iconContainer, iconPadding, flip, canvasGroup, minAlpha); }

void ModifierSlotUI::Initialize(const ModifierCard& card) {
    ClearIcons();
    AddIcon(card.Positive.get(), card.IsPair() ? TopLeftCorner : Middle);
    if (card.IsPair()) AddIcon(card.Negative.get(), BottomRightCorner);
}

void ModifierSlotUI::Initialize(const GameplayModifierSO* modifier) {
    ClearIcons();
    AddIcon(modifier, Middle);
}

void ModifierSlotUI::ClearIcons() {
    for (auto& icon : std::exchange(_iconInstances, {})) if (icon) Destroy(icon.get());
}

void ModifierSlotUI::AddIcon(const GameplayModifierSO* modifier, Vec2 corner) {
    const Template* look = corner == Middle && singleIconTemplate ? singleIconTemplate.get() : iconTemplate.get();
    if (!modifier || !look) return;
    GameObject* icon = Instantiate(look, iconContainer ? iconContainer.get() : gameObject);
    ModifierIconView::Show(*icon, *modifier);
    RectTransform* place = RectTransform::Need(icon);
    place->SetAnchors(corner);
    place->SetPivot(corner);
    place->SetAnchoredPosition((Middle - corner) * 2 * iconPadding);
    _iconInstances.push_back(icon);
}

void ModifierSlotUI::TurnUp() { if (flip && !flip->IsFlipped()) flip->FlipCard(); }

void ModifierSlotUI::OnCarouselUpdate(float nearness) { if (canvasGroup) canvasGroup->alpha = Lerp(minAlpha, 1.f, Clamp01(nearness)); }
