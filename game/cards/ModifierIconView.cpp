#include "game/cards/ModifierIconView.h"
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/modifiers/GameplayModifierSO.h"

COMPONENT(ModifierIconView)
void ModifierIconView::Describe(Fields& f) { FIELDS(background, icon, nameText, positiveBackground, negativeBackground, neutralBackground); }

void ModifierIconView::Setup(const GameplayModifierSO* modifier) {
    if (!modifier) return;
    if (icon) {
        icon->sprite = modifier->icon;
        icon->SetEnabled(bool(modifier->icon));
    }
    if (nameText) nameText->key = modifier->nameKey;
    if (background) background->sprite = modifier->sentiment == ModifierSentiment::Negative ? negativeBackground
                                       : modifier->sentiment == ModifierSentiment::Positive ? positiveBackground : neutralBackground;
}

void ModifierIconView::Show(GameObject& icon, const GameplayModifierSO& modifier) {
    if (auto view = icon.GetComponent<ModifierIconView>()) return view->Setup(&modifier);
    auto picture = icon.GetComponent<Image>();
    if (!picture) return;
    picture->sprite = modifier.icon;
    icon.SetActive(bool(modifier.icon));
}
