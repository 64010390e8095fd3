// A run with changed rules begins with a choice of them: a row of cards, and what the one in the middle does.
#pragma once
#include "game/modifiers/ModifierSelectionConfigSO.h"
#include "game/ui/AnimatedUIScreen.h"

class AdvancedCarousel;
class Button;
class ModifierSlotUI;
class SoundEventSO;

class ModifierSelectScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnOpen(const ScreenArgs& args) override;         // `args` is the callback after the choice
    void Describe(Fields& f);
private:
    Routine TurnUpCards();                                // one after the other; a tap turns all at once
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
    Ref<SoundEventSO> turnSound;

    std::vector<ModifierCard> _cards;
    std::vector<Ref<ModifierSlotUI>> _slots;
    int _centeredIndex = 0;
    RoutineHandle _turning;
    std::function<void()> _onComplete;
};
