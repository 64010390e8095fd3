// The revive offer: a countdown in which the player may watch an ad to go on. It only reports the outcome, once, to the callbacks
// in its arguments. On real time, as the run stands still.
#pragma once
#include "game/run/ContinueScreenArgs.h"
#include "game/ui/AnimatedUIScreen.h"
#include <memory>

class AdPlacementIdSO;
class Button;
class ContinueRewardsPanel;
class ContinueScreenPresentation;
class ContinueStatsPanel;
class ContinueTimerPresentation;
class RewardedAdFlow;
class SoundEventSO;
class Text;

ENUM(ContinueState, Idle, Counting, WaitingForAd, Resolved)   // the countdown stands still while it waits for an ad

class ContinueScreen final : public AnimatedUIScreen {
public:
    bool IsCountingDown() const { return _state == ContinueState::Counting; }
    bool IsAdReady() const;

    ContinueScreen();
    ~ContinueScreen() override;
    void Awake() override;
    void OnOpen(const ScreenArgs& args) override;         // `args` is a ContinueScreenArgs
    void OnHide(const ScreenArgs& args) override;
    void Describe(Fields& f);

private:
    void OnContinueClicked();
    void OnCancelClicked();
    void OnPanelsIntroCompleted();

    void StartCounting();
    Routine Count();
    void ShowTime();
    void Tick();
    void RefreshAdStatus();
    std::string DescribeAd() const;                       // says what to expect of the ad, or why there is none

    void Enter(ContinueState state);                      // stops the routines of the previous state
    Routine WaitForAd();
    void ShowAd();
    void OnAdResult(bool rewarded);
    void ResumeCounting();                                // goes on with the countdown after waiting for an ad
    void TimeOut();
    void Resolve(std::function<void()> ContinueScreenArgs::* outcome);   // calls `outcome`, which is one of the offer's callbacks

    Ref<ContinueStatsPanel> statsPanel;
    Ref<ContinueRewardsPanel> rewardsPanel;
    Ref<ContinueTimerPresentation> timerPresentation;
    Ref<ContinueScreenPresentation> presentation;
    Ref<Button> continueButton, cancelButton;
    Ref<GameObject> adLoadingIndicator;
    Ref<Text> adStatusText;
    Ref<AdPlacementIdSO> revivePlacement;
    Ref<SoundEventSO> tickSound, urgentTickSound, timeoutSound, continueSuccessSound, buttonClickSound;
    float defaultCountdownTime = 7, urgentThreshold = 3, adCheckInterval = 0.5f, rewardsRevealDelay = 0.08f;
    bool enableVibration = true, enableCameraShake = true;
    float timeoutShakeIntensity = 0.3f, timeoutShakeDuration = 0.3f;

    ContinueScreenArgs _offer;
    ContinueState _state = ContinueState::Idle;
    float _countdownTime = 0, _timeRemaining = 0;
    int _lastDisplayedSecond = -1;
    bool _isUrgent = false, _adWasReady = false, _hasWaitedInVain = false;
    std::unique_ptr<RewardedAdFlow> _adFlow;
    RoutineHandle _mainRoutine, _waitForAdRoutine;
};
