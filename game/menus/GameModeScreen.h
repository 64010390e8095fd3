// Where the player chooses how he wants to run: a card for each mode, and a button that leads into the one in the middle.
#pragma once
#include "game/core/GameplayState.h"
#include "game/ui/AnimatedUIScreen.h"

class AdvancedCarousel;
class Button;
class GameModeDefinitionSO;
class ModeCard;
class ModeStatDisplaySO;
class PlayerManager;
class Text;

class GameModeScreen final : public AnimatedUIScreen {
public:
    static bool IsEndlessUnlocked();                      // true when every level is unlocked
    static std::string FormatStatValue(float raw, float max, const ModeStatDisplaySO& display);

    void Awake() override;
    void OnShow() override;
    void OnLanguageChanged() override { ShowCards(); }
    void OnShowCompleted() override { StartRoutine(PassOverSecondTap()); }
    void Describe(Fields& f);
private:
    void BuildCards();
    Routine PassOverSecondTap();
    void ShowCards();
    void ClearCards();
    void MakeCard(GameModeDefinitionSO& definition);
    void RefreshHeader();
    void OnConfirmClicked();
    void OnCarouselCenteredChanged(int index);
    void ActivateMode(const GameModeDefinitionSO& definition);

    std::vector<Ref<GameModeDefinitionSO>> modeDefinitions;   // the cards have the same order
    Ref<Template> modeCardPrefab, newModeCardPrefab;      // newModeCardPrefab is for a mode that the player has never run; without it, all are the same
    Ref<GameObject> cardContainer;                        // none: the carousel
    Ref<AdvancedCarousel> carousel;
    int defaultStartIndex = 0;
    Ref<Text> headerTitleText, confirmButtonText;
    Ref<Button> confirmButton;
    std::string headerKey = "GAME_MODE_TITLE", playKey = "BTN_PLAY", chooseLevelKey = "BTN_CHOOSE_LEVEL", lockedKey = "BTN_LOCKED";
    std::string noModesKey = "GAME_MODE_NO_MODES";
    float cardStagger = 0.06f;                            // seconds from one card's entrance to the next

    std::vector<Ref<ModeCard>> cards;
    std::vector<Ref<GameModeDefinitionSO>> _visibleDefinitions;   // the definition of each card
    int _centeredIndex = -1;                              // -1: there is no mode to choose
};
