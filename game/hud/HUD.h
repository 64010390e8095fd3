// The heads-up display of a run: lives, progress, distance, coins, the wall behind the player, and the pause button.
// Every part of it is optional. It shows the current run manager's values, or waits until there is one.
#pragma once
#include "engine/base/event.h"
#include "engine/ui/pointer.h"
#include "game/core/GameplayEventBus.h"
#include "game/core/GameplayState.h"
#include "game/player/PlayerInputHandler.h"
#include "game/ui/UIScreen.h"

class Button;
class GameplayManager;
class HUDCardModule;
class HUDCollapseModule;
class HUDDistanceModule;
class HUDEggModule;
class HUDHeartsModule;
class HUDPetModule;
class HUDPowerupsModule;
class HUDProgressModule;
class RectTransform;
class SoundEventSO;
class Text;

class HUD final : public UIScreen, public IDragHandler, public IGameplayStateListener {
public:
    Ref<RectTransform> coinIconTarget;                    // the place to which collected coins fly
    RectTransform* CoinsTarget() const override { return coinIconTarget.get(); }
    Ref<HUDPowerupsModule> powerupsModule;

    void Reactivate();                                    // has to be called when a run has just started
    void ShowHeartFlyFromWorld(Vec3 worldPos);            // a heart that was taken flies to the row
    void ForceUpdateScore(int score);                     // at once, without an animation
    void ForceUpdateLives(int lives);
    void PopulateModifierIcons();                         // has to be called when the active modifiers change during a run

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnGameplayStateChanged(GameplayState state) override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnShow() override;
    void OnHide(const ScreenArgs& args) override;
    void OnClose(const ScreenArgs& args) override { OnHide(args); }
    void OnLanguageChanged() override { RefreshAll(); }

    // A swipe that begins on one of its buttons is a move of the character: as a drag, it is no click.
    float DragDistance() const override { return PlayerInputHandler::MinSwipeDistance; }
    void OnBeginDrag(const PointerEvent&) override {}
    void OnDrag(const PointerEvent&) override {}
    void OnEndDrag(const PointerEvent&) override {}

    void Describe(Fields& f);

private:
    void Attach();                                        // follows the current run manager, or the next one that comes
    void Detach();
    void InitializeModules();
    void RefreshAll();
    void UpdateScoreDisplay(bool immediate);
    void UpdateSessionCoins();
    void UpdateGems();
    void UpdateSpeedMultiplier();
    void UpdateCharacterName();
    void ShowArrivingCard();                              // shows the exploit card that was used for this run
    void OnPauseClicked();

    void OnScoreChanged(int score);
    void OnLivesChanged(int lives);
    void OnLocalCurrencyChanged(const std::string& currencyId, int value);
    void OnGamePaused() { SetTouchable(false); }
    void OnGameResumed() { SetTouchable(true); }
    void OnGameOver();
    void OnGameStarted();
    void OnPowerUpStarted(PowerUpBaseSO* powerUp);
    void OnPowerUpDeactivated(PowerUpBaseSO* powerUp);
    void OnPowerUpTimerChanged(PowerUpBaseSO* powerUp, float timeLeft);
    void OnPowerUpListChanged();

    Ref<HUDProgressModule> progressModule;
    Ref<HUDHeartsModule> heartsModule;
    Ref<HUDDistanceModule> distanceModule;
    Ref<HUDCollapseModule> collapseModule;
    // The pet and the egg share a place.
    Ref<HUDPetModule> petModule;
    Ref<HUDEggModule> eggModule;
    Ref<HUDCardModule> cardModule;
    Ref<Text> sessionCoinsText, sessionGemsText, characterNameText, speedMultiplierText;
    Ref<GameObject> gems;                                 // hidden until the run's first gem
    Ref<Button> pauseButton;
    Ref<GameObject> modifierIconsContainer;               // it holds the icons of the active modifiers
    Ref<Template> modifierIconTemplate;                   // with a ModifierIconView, or only a picture
    Ref<GameObject> gameModeIndicator, marathonIcon;      // gameModeIndicator is for all modes but LevelRun, marathonIcon for the endless mode
    std::string speedMultiplierFormat = "x{0:F2}";
    float speedMultiplierUpdateInterval = 0.5f;           // seconds of real time
    Color speedNormalColor, speedHighColor{1, 0.8f, 0.2f, 1};
    float speedHighThreshold = 1.5f;
    Ref<SoundEventSO> pauseButtonSound;
    bool skipRedundantUpdates = true;

    Subscriptions _heard;
    Ref<GameplayManager> _gm;
    int _displayedScore = 0, _displayedLives = 0;
    double _lastSpeedMultiplierUpdate = 0;
    float _lastDisplayedMultiplier = -1;
    RoutineHandle _coinPop;
};
