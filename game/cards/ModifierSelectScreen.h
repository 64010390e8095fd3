// A run with changed rules begins with a choice of them: a row of cards, and what the one in the middle does.
#pragma once
#include "game/modifiers/ModifierSelectionConfigSO.h"
#include "game/ui/UIScreen.h"

class AdvancedCarousel;
class Button;

class ModifierSelectScreen final : public UIScreen {
public:
    void Awake() override;
    void OnOpen(const ScreenArgs& args) override;         // what follows the choice
    void Describe(Fields& f);
private:
    void OnCarouselCenteredChanged(int index);
    void OnConfirmClicked();
    void Finish();
    void AddLine(const GameplayModifierSO* modifier);
    Color ColorOf(ModifierSentiment sentiment) const;

    Ref<AdvancedCarousel> carousel;
    Ref<Template> modifierSlotTemplate;
    Ref<Button> confirmButton;
    Ref<GameObject> detailContainer;
    Ref<Template> detailDescTemplate;
    Color positiveColor{0.3f, 0.9f, 0.4f, 1}, negativeColor{0.95f, 0.3f, 0.3f, 1}, neutralColor;
    Ref<ModifierSelectionConfigSO> selectionConfig;

    std::vector<ModifierCard> _cards;
    int _centeredIndex = 0;
    std::function<void()> _onComplete;
};
