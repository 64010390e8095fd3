#include "game/hud/HUD.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/cards/ModifierIconView.h"
#include "game/core/IPlayerController.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/hud/HUDCardModule.h"
#include "game/hud/HUDCollapseModule.h"
#include "game/hud/HUDDistanceModule.h"
#include "game/hud/HUDEggModule.h"
#include "game/hud/HUDHeartsModule.h"
#include "game/hud/HUDPetModule.h"
#include "game/hud/HUDPowerupsModule.h"
#include "game/hud/HUDProgressModule.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pet/PetController.h"
#include "game/powerups/PowerUpManager.h"
#include "game/powerups/PowerUps.h"
#include "game/profile/CharacterData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/ui/UIAnimator.h"
#include "game/ui/UIManager.h"

namespace {
constexpr int UsualMaxLives = 5;
constexpr float SmallestSpeedUp = 1.001f;                 // smaller multipliers aren't shown
constexpr float CoinPop = 1.25f, CoinPopDuration = 0.15f;
}

COMPONENT(HUD)
void HUD::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(progressModule, heartsModule, distanceModule, collapseModule, petModule, eggModule, cardModule, powerupsModule, sessionCoinsText, characterNameText,
           coinIconTarget, gems, sessionGemsText, pauseButton, modifierIconsContainer, modifierIconTemplate,
           gameModeIndicator, marathonIcon, speedMultiplierText, speedMultiplierFormat, speedMultiplierUpdateInterval, speedNormalColor,
           speedHighColor, speedHighThreshold, pauseButtonSound, skipRedundantUpdates);
}

// ---- the life of the screen ----

void HUD::Awake() {
    UIScreen::Awake();
    if (!progressModule) progressModule = GetComponentInChildren<HUDProgressModule>(true);
    if (!heartsModule) heartsModule = GetComponentInChildren<HUDHeartsModule>(true);
    if (!distanceModule) distanceModule = GetComponentInChildren<HUDDistanceModule>(true);
    if (!collapseModule) collapseModule = GetComponentInChildren<HUDCollapseModule>(true);
    if (!petModule) petModule = GetComponentInChildren<HUDPetModule>(true);
    if (!eggModule) eggModule = GetComponentInChildren<HUDEggModule>(true);
    if (!cardModule) cardModule = GetComponentInChildren<HUDCardModule>(true);
    if (!powerupsModule) powerupsModule = GetComponentInChildren<HUDPowerupsModule>(true);
    if (pauseButton) pauseButton->onClick.Add(this, &HUD::OnPauseClicked);
    if (UIManager::Instance) UIManager::Instance->RegisterHUD(this);
}

void HUD::OnEnable() {
    Attach();
    RefreshAll();
}

void HUD::OnShow() {
    UIScreen::OnShow();
    Reactivate();
    ShowArrivingCard();
}

void HUD::ShowArrivingCard() { if (cardModule) cardModule->Bring(ExploitOffer::ForNextLevel(), RectTransform::Of(modifierIconsContainer.get())); }

void HUD::Reactivate() {
    gameObject->SetActive(true);
    Attach();
    InitializeModules();
    RefreshAll();
    SetTouchable(true);
}

void HUD::OnHide(const ScreenArgs& args) {
    UIScreen::OnHide(args);
    if (progressModule) progressModule->StopAllLocalRoutines();
    if (collapseModule) collapseModule->Attach(nullptr);
}

void HUD::OnDisable() { Detach(); }

void HUD::OnDestroy() { if (UIManager::Instance) UIManager::Instance->UnregisterHUD(this); }

// ---- the current run ----

void HUD::Attach() {
    Detach();
    _gm = GameplayManager::Instance;
    _heard.Add(GameplayManager::OnGameplayManagerCreated, this, &HUD::Reactivate);
    if (!_gm) return;
    _gm->RegisterStateListener(this);
    OnGameplayStateChanged(_gm->State);
    GameplayEventBus& events = _gm->Events;
    _heard.Add(events.OnScoreChanged, this, &HUD::OnScoreChanged);
    _heard.Add(events.OnLivesChanged, this, &HUD::OnLivesChanged);
    _heard.Add(events.OnLocalCurrencyChanged, this, &HUD::OnLocalCurrencyChanged);
    _heard.Add(events.OnGamePaused, this, &HUD::OnGamePaused);
    _heard.Add(events.OnGameResumed, this, &HUD::OnGameResumed);
    _heard.Add(events.OnGameOver, this, &HUD::OnGameOver);
    _heard.Add(events.OnGameStarted, this, &HUD::OnGameStarted);
    _heard.Add(events.OnPowerUpCollected, this, &HUD::OnPowerUpStarted);
    _heard.Add(events.OnPowerUpActivated, this, &HUD::OnPowerUpStarted);
    _heard.Add(events.OnPowerUpDeactivated, this, &HUD::OnPowerUpDeactivated);
    _heard.Add(_gm->PowerUps().OnPowerUpTimerChanged, this, &HUD::OnPowerUpTimerChanged);
    _heard.Add(_gm->PowerUps().OnPowerUpListChanged, this, &HUD::OnPowerUpListChanged);
}

void HUD::Detach() {
    _heard.Clear();
    if (_gm) _gm->UnregisterStateListener(this);
    _gm = nullptr;
}

void HUD::OnGameplayStateChanged(GameplayState) {
    if (pauseButton) pauseButton->interactable = _gm->AllowsPlayerInput();   // otherwise there is nothing to pause
}

void HUD::OnScoreChanged(int score) {
    if (skipRedundantUpdates && score == _displayedScore) return;
    _displayedScore = score;
    UpdateScoreDisplay(false);
}

void HUD::OnLivesChanged(int lives) {
    if (skipRedundantUpdates && lives == _displayedLives) return;
    _displayedLives = lives;
    if (heartsModule) heartsModule->UpdateHearts(lives, false);
}

void HUD::ForceUpdateScore(int score) {
    _displayedScore = score;
    if (_gm) UpdateScoreDisplay(true);
}
void HUD::ForceUpdateLives(int lives) {
    _displayedLives = lives;
    if (heartsModule) heartsModule->UpdateHearts(lives, true);
}

void HUD::OnLocalCurrencyChanged(const std::string& currencyId, int) {
    if (currencyId == "gem") return UpdateGems();
    if (currencyId != "coin") return;
    UpdateSessionCoins();
    if (!coinIconTarget || _coinPop) return;              // it would twitch if each coin of a row began it anew
    coinIconTarget->gameObject->SetLocalScale({1, 1, 1});
    _coinPop = StartRoutine(UIAnimator::AnimatePunch(coinIconTarget, CoinPop, CoinPopDuration));
}

void HUD::OnGameStarted() {
    Reactivate();
    ShowArrivingCard();
}

void HUD::OnGameOver() { gameObject->SetActive(false); }

// ---- what it shows ----

void HUD::InitializeModules() {
    const bool counts = !_gm || !_gm->rules.isLesson;     // the tutorial counts neither lives nor metres
    if (heartsModule) heartsModule->gameObject->SetActive(counts);
    if (distanceModule) distanceModule->gameObject->SetActive(counts);
    if (heartsModule) heartsModule->Initialize(_gm ? _gm->GetMaxLives() : UsualMaxLives);
    if (progressModule) progressModule->StartUpdates();
    if (collapseModule) collapseModule->Attach(_gm.get());
    if (eggModule) eggModule->gameObject->SetActive(counts);
    if (eggModule && counts) eggModule->Initialize();
    if (petModule) {
        petModule->gameObject->SetActive(bool(PetController::Instance));
        petModule->TryAttachPet();
    }
}

void HUD::RefreshAll() {
    if (!_gm) return;
    bool endless = _gm->CurrentGameMode == GameMode::Endless;
    if (progressModule) progressModule->SetMarathonMode(endless || _gm->rules.isLesson);
    if (distanceModule) distanceModule->SetMarathonMode(endless);
    _displayedScore = _gm->Score;
    _displayedLives = _gm->Lives;
    UpdateScoreDisplay(true);
    UpdateGems();
    if (heartsModule) heartsModule->UpdateHearts(_displayedLives, true);
    UpdateCharacterName();
    UpdateSpeedMultiplier();
    if (gameModeIndicator) gameModeIndicator->SetActive(_gm->CurrentGameMode != GameMode::LevelRun);
    if (marathonIcon) marathonIcon->SetActive(endless);
    PopulateModifierIcons();
}

void HUD::PopulateModifierIcons() {
    auto* modifiers = GameplayModifierManager::Instance.get();
    if (!modifierIconsContainer || !modifierIconTemplate) return;
    DestroyChildren(modifierIconsContainer.get());
    bool any = false;
    if (modifiers)
        for (auto* modifier : modifiers->ActiveModifiers()) {
            if (!modifier->icon) continue;
            ModifierIconView::Show(*Instantiate(modifierIconTemplate.get(), modifierIconsContainer.get()), *modifier);
            any = true;
        }
    modifierIconsContainer->SetActive(any);
}

void HUD::UpdateScoreDisplay(bool immediate) {
    if (distanceModule) {
        if (!distanceModule->ShowAsMeters()) distanceModule->SetScoreDisplay(std::to_string(_displayedScore));
        if (immediate) distanceModule->UpdateImmediate();
        else distanceModule->StartTween();
    }
    UpdateSessionCoins();
    if (progressModule) progressModule->UpdateProgress(_gm->ScoreProgress01(), immediate);
}

void HUD::UpdateCharacterName() {
    auto* player = PlayerManager::Instance.get();
    const CharacterData* character = player ? player->GetSelectedCharacterData() : nullptr;
    if (character) SetText(characterNameText, ToUpper(character->DisplayName()));
}

void HUD::UpdateSessionCoins() { SetText(sessionCoinsText, std::to_string(_gm->SessionCoins())); }

void HUD::UpdateGems() {
    if (!gems) return;
    if (_gm->LocalGems() > 0) gems->SetActive(true);
    SetText(sessionGemsText, std::to_string(_gm->LocalGems()));
}

void HUD::Update() {
    if (progressModule) progressModule->Celebrate(_gm && _gm->ending.IsWon());
    if (Time::unscaledTime - _lastSpeedMultiplierUpdate < speedMultiplierUpdateInterval) return;
    _lastSpeedMultiplierUpdate = Time::unscaledTime;
    UpdateSpeedMultiplier();
}

// ---- power-ups ----

void HUD::OnPowerUpStarted(PowerUpBaseSO* powerUp) {
    const bool isHeart = dynamic_cast<HealthRestorePowerUpSO*>(powerUp);
    if (isHeart && _gm->GetPlayer()) ShowHeartFlyFromWorld(_gm->GetPlayer()->GetBodyCenter());   // also when the row is full
    auto* timed = dynamic_cast<TimedPowerUpBaseSO*>(powerUp);
    if (powerUp->IsInstant() || !powerupsModule) return;
    const float left = _gm->PowerUps().GetPowerUpTimeLeft(powerUp);   // upgrades make it longer
    powerupsModule->ShowPowerup(powerUp, timed && left <= 0 ? timed->Duration() : left, _gm->PowerUps().GetPowerUpCount(powerUp));
}

void HUD::OnPowerUpDeactivated(PowerUpBaseSO* powerUp) {
    if (powerupsModule) powerupsModule->UpdateCount(powerUp, _gm->PowerUps().GetPowerUpCount(powerUp));
}

void HUD::OnPowerUpTimerChanged(PowerUpBaseSO* powerUp, float timeLeft) { if (powerupsModule) powerupsModule->SetTimer(powerUp, timeLeft); }

// The end of a level removes all power-ups without an event for each.
void HUD::OnPowerUpListChanged() {
    PowerUpManager& powerUps = _gm->PowerUps();
    if (powerupsModule && powerUps.GetActivePowerUps().empty() && powerUps.GetCollectedPowerUps().empty()) powerupsModule->Cleanup();
}

void HUD::UpdateSpeedMultiplier() {
    const float multiplier = RunSessionManager::Ensure().LevelSpeedMultiplier;
    if (!speedMultiplierText || multiplier == _lastDisplayedMultiplier) return;
    _lastDisplayedMultiplier = multiplier;
    speedMultiplierText->text = FillIn(speedMultiplierFormat, multiplier);
    speedMultiplierText->color = multiplier >= speedHighThreshold ? speedHighColor : speedNormalColor;
    speedMultiplierText->gameObject->SetActive(multiplier > SmallestSpeedUp);
}

void HUD::ShowHeartFlyFromWorld(Vec3 worldPos) {
    if (heartsModule) heartsModule->ShowHeartFly(worldPos, gameObject->GetComponentInParent<Canvas>());
}

// ---- pause ----

void HUD::OnPauseClicked() {
    PlaySfx(pauseButtonSound.get());
    if (_gm) _gm->PauseGame();
}
