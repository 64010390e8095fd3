// Shown after a finished level: reveals the stars one by one, then their conditions, what the run has collected, and the buttons.
#pragma once
#include "engine/base/curve.h"
#include "game/ui/AnimatedUIScreen.h"

class Button;
class CurrencyRewardSequenceConfigSO;
class Image;
class LevelInfoSO;
class SoundEventSO;
class Sprite;
class SpineCharacterViewUI;
class Text;

class LevelCompleteScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnHide(const ScreenArgs& args) override;
    void Describe(Fields& f);
protected:
    void OnShowCompleted() override;

private:
    void ShowLevelNames();
    void ChooseButtons(const LevelInfoSO* locked);
    void ShowEmptyStars();
    void ShowObjectives();
    void ShowCharacter();
    void ShowCoins(int coins);
    void ArrangeStage(float part);                        // with 0, the stars are alone. With 1, the results are below them
    void SetButtonsTouchable(bool touchable);

    Routine PlayReveal();
    void FillStar(int index);
    Routine RevealStar(int index);
    Routine MakeRoom();
    Routine CountCoins();
    Routine Reveal(Ref<CanvasGroup> group, float duration, bool scales);

    Routine LeadOnAfterSkip();
    void LeadOn();                                        // enables the buttons
    void OnCoverClicked();
    void OnNextLevelClicked();
    void OnMainMenuClicked();
    void OnLevelMapClicked();

    // ---- the stars ----
    std::vector<Ref<Image>> starImages;                   // from the first to the last that can be earned
    std::vector<Ref<GameObject>> starBursts;              // switched on when its star comes
    std::vector<Ref<SoundEventSO>> starSounds;
    Ref<Sprite> starFilledSprite, starEmptySprite;
    Ref<RectTransform> starsContainer;
    Color filledStarColor, emptyStarColor;
    float starRevealDelay = 0.3f;
    float starDropScale = 2.4f, starDropDuration = 0.12f; // how a star falls onto its place
    float starPunchScale = 1.35f, starPunchDuration = 0.2f;
    float starShake = 6;                                  // units by which the first star shakes the others; later ones shake more
    Vec2 stageOffset;                                     // position of the stars before the results appear
    float stageScale = 1, stageMoveDuration = 0.25f;

    // ---- the level and its results ----
    Ref<Text> levelNameText, nextLevelNameText, lockedLevelNameText, coinsText, gemsText;
    Ref<Text> nextGoalText;                               // the level after this one while it is locked, or else the player's egg
    Ref<RectTransform> coinsSource, coinsIcon;            // the coins fly from coinsSource to coinsIcon
    Ref<CurrencyRewardSequenceConfigSO> coinsFlight;      // without it, the defaults apply
    Ref<CanvasGroup> resultsGroup;
    Ref<GameObject> objectivesContainer;
    Ref<Template> objectiveRowTemplate;
    float objectiveRevealDelay = 0.08f, objectiveRevealDuration = 0.18f;
    float countDelay = 0.5f, countDuration = 1, tickSoundInterval = 0.06f;
    Ref<SoundEventSO> countTickSound, countCompleteSound;

    Ref<SpineCharacterViewUI> characterView;              // shows the player's character

    // ---- buttons ----
    Ref<Button> nextLevelButton, mainMenuButton;
    Ref<Button> levelMapButton, againButton;              // replace the first one while the next level is locked: there it can be bought
    Ref<Button> cover;                                    // covers the screen during the reveal: a tap skips to the end
    float showDelay = 0.3f, buttonRevealDuration = 0.18f;
    Curve revealCurve = Curve::EaseInOut();

    std::vector<Ref<Button>> _buttons;                    // the buttons that are shown, the most likely choice first
    RoutineHandle _revealing;
    std::vector<Ref<CanvasGroup>> _objectiveRowGroups;
    Vec2 _starsPlace, _resultsPlace;                      // where the stars and the results are authored
    int _starsEarned = 0;
    int _coinsBefore = 0, _coins = 0;                     // both count in the run, without and with this level
};
