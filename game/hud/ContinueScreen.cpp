#include "game/hud/ContinueScreen.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/ads/AdLoadingOverlay.h"
#include "game/ads/AdPlacementIdSO.h"
#include "game/ads/AdUIHelper.h"
#include "game/ads/AdsManager.h"
#include "game/ads/RewardedAdFlow.h"
#include "game/camera/CameraShake.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/hud/ContinueRewardsPanel.h"
#include "game/hud/ContinueScreenPresentation.h"
#include "game/hud/ContinueStatsPanel.h"
#include "game/hud/ContinueTimerPresentation.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/ToastManager.h"

namespace {
constexpr float AdWaitTimeout = 10, AdPollInterval = 0.3f;   // seconds
constexpr int MaxLivesWithoutOffer = 5;
}

COMPONENT(ContinueScreen)
void ContinueScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(statsPanel, rewardsPanel, timerPresentation, presentation, continueButton, cancelButton, adLoadingIndicator, adStatusText,
           revivePlacement, tickSound, urgentTickSound, timeoutSound, continueSuccessSound, buttonClickSound, defaultCountdownTime, urgentThreshold,
           adCheckInterval, rewardsRevealDelay, enableVibration, enableCameraShake, timeoutShakeIntensity, timeoutShakeDuration);
    SHOW(_state, _timeRemaining);
}

// ---- the life of the screen ----

ContinueScreen::ContinueScreen() = default;
ContinueScreen::~ContinueScreen() = default;

void ContinueScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (revivePlacement) _adFlow = std::make_unique<RewardedAdFlow>(revivePlacement->placementId, continueButton.get());
    else Logger::LogError("[ContinueScreen] revivePlacement not assigned!", Tags::UI);
    if (continueButton) continueButton->onClick.Add(this, &ContinueScreen::OnContinueClicked);
    if (cancelButton) cancelButton->onClick.Add(this, &ContinueScreen::OnCancelClicked);
    if (!presentation) presentation = GetComponent<ContinueScreenPresentation>();
    if (!timerPresentation) timerPresentation = GetComponentInChildren<ContinueTimerPresentation>(true);
    if (!statsPanel) statsPanel = GetComponentInChildren<ContinueStatsPanel>(true);
    if (!rewardsPanel) rewardsPanel = GetComponentInChildren<ContinueRewardsPanel>(true);
    if (presentation) presentation->PanelsIntroCompleted.Add(this, &ContinueScreen::OnPanelsIntroCompleted);
}

void ContinueScreen::OnOpen(const ScreenArgs& args) {
    auto* offer = args.As<ContinueScreenArgs>();
    _offer = offer ? *offer : ContinueScreenArgs{.MaxLives = MaxLivesWithoutOffer};
    _countdownTime = _timeRemaining = _offer.CountdownTime > 0 ? _offer.CountdownTime : defaultCountdownTime;
    _lastDisplayedSecond = -1;
    _isUrgent = _adWasReady = _hasWaitedInVain = false;

    if (_adFlow) _adFlow->Reset();
    if (auto* ads = AdsManager::Instance.get(); ads && revivePlacement) ads->PrepareRewarded(revivePlacement->placementId);
    if (statsPanel) statsPanel->SetData(_offer.LivesLost, _offer.MaxLives, _offer.DistanceReached, Localize("CONTINUE_DISTANCE", "REACHED"), true);
    auto* run = GameplayManager::Instance.get();
    const bool hasBonus = run && run->SessionCoins() > _offer.CoinsEarned;   // the HUD shows the coins with the bonus
    std::string keep = Localize(hasBonus ? "CONTINUE_KEEP_WITHOUT_BONUS" : "CONTINUE_KEEP_PROGRESS", "CONTINUE AND KEEP:");
    if (rewardsPanel) rewardsPanel->SetData(keep, _offer.CoinsEarned, _offer.XpEarned, _offer.ProgressMeters, true);
    if (presentation) presentation->PlayIntro();
    StartCounting();
}

void ContinueScreen::OnPanelsIntroCompleted() {
    if (statsPanel) statsPanel->PlayDelayedReveal(0);
    if (rewardsPanel) rewardsPanel->PlayDelayedReveal(rewardsRevealDelay);
}

void ContinueScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    if (_state != ContinueState::Resolved) Enter(ContinueState::Idle);
    if (presentation) presentation->StopAllPresentation();
    if (statsPanel) statsPanel->StopAnimations();
    if (rewardsPanel) rewardsPanel->StopAnimations();
    if (_adFlow) _adFlow->Reset();
    _offer = {};
}

// ---- counting down ----

void ContinueScreen::StartCounting() {
    Enter(ContinueState::Counting);
    if (continueButton) continueButton->interactable = true;
    _mainRoutine = StartRoutine(Count());
}

Routine ContinueScreen::Count() {
    RefreshAdStatus();
    for (float sinceAdCheck = 0; _timeRemaining > 0;) {
        _timeRemaining -= Time::unscaledDeltaTime;
        sinceAdCheck += Time::unscaledDeltaTime;
        ShowTime();
        Tick();
        if (sinceAdCheck >= adCheckInterval) {
            sinceAdCheck = 0;
            RefreshAdStatus();
        }
        co_await NextFrame();
    }
    TimeOut();
}

void ContinueScreen::ShowTime() {
    float left = std::max(0.f, _timeRemaining);
    if (timerPresentation) timerPresentation->SetTime(int(std::ceil(left)), left / _countdownTime);
}

void ContinueScreen::Tick() {
    int second = int(std::ceil(_timeRemaining));
    if (second > 0 && second != _lastDisplayedSecond) {
        _lastDisplayedSecond = second;
        PlaySfx(_isUrgent && urgentTickSound ? urgentTickSound.get() : tickSound.get());
        if (timerPresentation) timerPresentation->PlayTick(_isUrgent);
    }
    if (_isUrgent || _timeRemaining > urgentThreshold) return;
    _isUrgent = true;
    if (timerPresentation) timerPresentation->SetUrgent(true);
}

bool ContinueScreen::IsAdReady() const {
    auto* ads = AdsManager::Instance.get();
    return ads && revivePlacement && ads->IsRewardedReady(revivePlacement->placementId);
}

void ContinueScreen::RefreshAdStatus() {
    bool ready = IsAdReady();
    if (adLoadingIndicator) adLoadingIndicator->SetActive(!ready);
    SetText(adStatusText, DescribeAd());
    if (ready && !_adWasReady && presentation) presentation->PlayAdReadyPulse();
    _adWasReady = ready;
}

static std::string TextOf(AdStatus status) { return Localize(AdUIHelper::GetStatusLocKey(status), AdUIHelper::GetStatusMessage(status)); }
static void Warn(AdStatus status) { if (auto* toasts = ToastManager::Instance.get()) toasts->ShowWarning(TextOf(status)); }

std::string ContinueScreen::DescribeAd() const {
    const AdStatus status = revivePlacement ? AdUIHelper::GetStatus(revivePlacement->placementId) : AdStatus::NotConfigured;
    if (status == AdStatus::NotConfigured) return Localize("CONTINUE_AD_UNAVAILABLE", "Ad Not Available");
    if (status == AdStatus::Loading && !_hasWaitedInVain) return Localize("CONTINUE_AD_LOADING", "Loading Ad...");
    if (status != AdStatus::Ready) return TextOf(status);
    const bool isEndless = IRun::Current() && IRun::Current()->CurrentGameMode == GameMode::Endless;
    return Localize(isEndless ? "CONTINUE_AD_READY_ENDLESS" : "CONTINUE_AD_READY", "Watch Ad to Continue");
}

// ---- reviving for an ad ----

void ContinueScreen::Enter(ContinueState state) {
    _state = state;
    StopRoutine(_mainRoutine);
    StopRoutine(_waitForAdRoutine);
    if (auto* overlay = AdLoadingOverlay::Instance.get(); overlay && state != ContinueState::WaitingForAd) overlay->HideImmediate();
}

void ContinueScreen::ResumeCounting() { if (_state == ContinueState::WaitingForAd) StartCounting(); }

void ContinueScreen::OnContinueClicked() {
    PlaySfx(buttonClickSound.get());
    if (presentation) presentation->PlayContinuePressed();
    if (_state != ContinueState::Counting || !revivePlacement) return;
    AdStatus status = AdUIHelper::GetStatus(revivePlacement->placementId);
    if (status != AdStatus::Ready && status != AdStatus::Loading && status != AdStatus::OnCooldown) {
        Warn(status);
        return RefreshAdStatus();                         // the line below the button keeps the reason when the message has gone
    }
    if (continueButton) continueButton->interactable = false;
    Enter(ContinueState::WaitingForAd);
    if (status == AdStatus::Ready) ShowAd();
    else _waitForAdRoutine = StartRoutine(WaitForAd());
}

Routine ContinueScreen::WaitForAd() {
    AdsManager::Instance->LoadRewardedNow(revivePlacement->placementId);   // the next retry may be scheduled for later than the player waits
    auto* overlay = AdLoadingOverlay::Instance.get();
    if (overlay) overlay->Show("", [screen = Ref(this)] { if (screen) screen->ResumeCounting(); });
    for (float waited = 0; waited < AdWaitTimeout; waited += AdPollInterval) {
        if (IsAdReady()) {
            if (overlay) overlay->HideImmediate();
            ShowAd();
            co_return;
        }
        co_await RealSeconds{AdPollInterval};
    }
    if (overlay) overlay->HideImmediate();
    _hasWaitedInVain = true;
    Warn(AdStatus::Loading);
    ResumeCounting();
}

void ContinueScreen::ShowAd() {
    _adFlow->TryShow([screen = Ref(this)](const AdResult& ad) { if (screen) screen->OnAdResult(ad.earned); });
}

void ContinueScreen::OnAdResult(bool rewarded) {
    if (_state == ContinueState::Idle || _state == ContinueState::Resolved) return;
    if (!rewarded) return ResumeCounting();
    canvasGroup->alpha = 0;                               // or the offer would shine up again, behind the countdown
    PlaySfx(continueSuccessSound.get());
    Resolve(&ContinueScreenArgs::OnContinue);             // the run closes the screen
}

// ---- the end of the offer ----

void ContinueScreen::Resolve(std::function<void()> ContinueScreenArgs::* outcome) {
    Enter(ContinueState::Resolved);
    auto callback = std::exchange(_offer, {}).*outcome;
    if (callback) callback();
}

void ContinueScreen::OnCancelClicked() {
    PlaySfx(buttonClickSound.get());
    if (presentation) presentation->PlayCancelPressed();
    if (_state == ContinueState::Resolved) return;
    Resolve(&ContinueScreenArgs::OnTimeoutOrCancel);
    HideScreen(ScreenNames::Continue);
}

void ContinueScreen::TimeOut() {
    PlaySfx(timeoutSound.get());
    if (enableVibration) Vibrate();
    if (enableCameraShake) ShakeCamera(ShakeChannel::UI, timeoutShakeIntensity, timeoutShakeDuration);
    if (presentation) presentation->PlayTimeout();
    Resolve(&ContinueScreenArgs::OnTimeoutOrCancel);
    HideScreen(ScreenNames::Continue);
}
