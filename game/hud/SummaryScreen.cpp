#include "game/hud/SummaryScreen.h"
#include "engine/base/format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/ads/AdPlacementIdSO.h"
#include "game/ads/AdRewardConfigSO.h"
#include "game/ads/AdsManager.h"
#include "game/ads/RewardedAdButton.h"
#include "game/core/ClockText.h"
#include "game/core/CountUp.h"
#include "game/core/IconTags.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/SoundManager.h"
#include "game/core/TimeManager.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/hud/NextGoal.h"
#include "game/hud/RunWay.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/menus/TipsListSO.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/ToastManager.h"
#include "game/ui/UIAnimator.h"
#include "game/ui/UIManager.h"
#include "game/uifx/CurrencyFX.h"

namespace {
constexpr float FirstCoinArrives = 0.6f;                  // seconds
constexpr double TimeToSeeHit = 0.4;                      // seconds from the hit that ended the run
}

COMPONENT(SummaryScreen)
void SummaryScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(title, scoreText, coinsText, gemsText, runTimeText, yourScoreText, recordText, tipText, runWay, cover, wayOn, otherWays, mainMenuButton, restartButton, watchAdButton, lessonOverButton);
    FIELDS(gameOverPlacement, playSummarySequence, countDuration, countCurve, slideUpOffset, slideUpDuration, slideUpCurve, countTickSound, countCompleteSound,
           tickSoundInterval, useThousandsSeparator);
}

// ---- the life of the screen ----

void SummaryScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (mainMenuButton) mainMenuButton->onClick.Add(this, &SummaryScreen::OnMainMenuClicked);
    if (lessonOverButton) lessonOverButton->onClick.Add(this, &SummaryScreen::OnMainMenuClicked);
    if (cover) cover->onClick.Add(this, &SummaryScreen::OnCoverClicked);
    if (restartButton) restartButton->onClick.Add(this, &SummaryScreen::OnRestartClicked);
    if (watchAdButton) watchAdButton->OnRewardGranted.Add(this, &SummaryScreen::OnAdReward);
}

void SummaryScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    if (auto* time = TimeManager::Instance.get()) time->PauseGame();
    if (auto* sound = SoundManager::Instance.get()) sound->KeepMusicUp(this);   // a run that was left stays paused behind it
    auto* run = GameplayManager::Instance.get();
    if (run) _result = run->Result();
    unseenTime = run ? float(std::max(0., TimeToSeeHit - run->lives.SinceLastLoss())) : 0;
    _isLesson = run && run->rules.isLesson;
    if (restartButton) restartButton->gameObject->SetActive(!_isLesson);
    if (lessonOverButton) lessonOverButton->gameObject->SetActive(_isLesson);
    if (lessonOverButton && mainMenuButton) mainMenuButton->gameObject->SetActive(!_isLesson);
    OfferAd();
    if (tipText && tipText->text.empty()) tipText->text = NextTip();   // one for each summary, which is shown twice at game over
    if (!run) return;
    if (title) title->gameObject->SetActive(!_isLesson);
    SetText(title, Title());
    const NextGoal goal = NextGoal::After(_result);
    SetText(recordText, _isLesson && goal.kind != GoalKind::EggReady ? "" : goal.Text());
    SetText(gemsText, Number(_result.gems));
    if (runWay) runWay->Show(_result, goal);
    _shownScore = _shownCoins = -1;
    ShowPart(0);
    if (recordText) recordText->gameObject->SetActive(false);
    if (cover) { cover->gameObject->SetActive(playSummarySequence); cover->interactable = true; }
    _isCounting = playSummarySequence;
    ShowButtons(_isCounting ? 0 : 1);
    if (!_isCounting) ShowSum();
    SetText(runTimeText, IconTags::Time + (" " + ClockText(std::max(0, RoundHalfEven(_result.runTime)))));
}

void SummaryScreen::OnShowCompleted() {
    if (_isCounting) _summaryRoutine = StartRoutine(PlaySummary());
}

void SummaryScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    StopRoutine(_summaryRoutine);
}

void SummaryScreen::OnClose(const ScreenArgs&) {
    SaveProfile();
    Logger::LogInfo("GameOverScreen closed", Tags::UI);
}

// The player may leave a level that he has already won, before "Level complete" could show its stars.
std::string SummaryScreen::Title() const {
    if (!_result.level.completed) return Localize("SUMMARY_TITLE", "RUN OVER");
    std::string text = Localize("LEVEL_COMPLETE", "LEVEL COMPLETE!") + " ";
    const LevelStarConfigSO* stars = _result.mode == GameMode::LevelRun ? GameplayManager::GetStarConfigForLevel(_result.level.levelIndex) : nullptr;
    for (int i = stars ? stars->Evaluate(_result.level) : 0; i > 0; i--) text += IconTags::Star;
    return text;
}

// ---- the numbers ----

std::string SummaryScreen::Number(int value) const { return FillIn(useThousandsSeparator ? "{0:N0}" : "{0}", value); }

void SummaryScreen::ShowScore(int score) {
    std::string number = Number(score);
    SetText(scoreText, IconTags::Score + (" " + number));
    const bool learned = _isLesson && _result.level.completed;
    SetText(yourScoreText, learned ? Localize("LESSON_DONE") : Localize("SUMMARY_YOUR_SCORE", "YOUR SCORE") + ": " + number);
}

void SummaryScreen::ShowCoins(int coins) {
    int bonus = coins > 0 ? _result.coins - _result.baseCoins : 0;
    SetText(coinsText, IconTags::Coin + Number(coins) + (bonus > 0 ? " (+" + Number(bonus) + ")" : ""));
}

// They work once they are fully lit. Whoever lost may run again at once, but who has ended the run himself may still be tapping there.
void SummaryScreen::ShowButtons(float part) {
    auto show = [](const Ref<CanvasGroup>& group, float alpha) {
        if (!group) return;
        group->alpha = alpha;
        group->interactable = group->blocksRaycasts = alpha >= 1;
    };
    show(wayOn, _result.end == RunEnd::Quit ? part : 1);
    show(otherWays, part);
}

// Returns whether a number has changed.
bool SummaryScreen::ShowPart(float part) {
    if (runWay) runWay->GoTo(part);
    auto partOf = [part](int all) { return part < 1 ? RoundHalfEven(part * float(all)) : all; };
    const int score = partOf(_result.score), coins = partOf(_result.coins);
    if (score == _shownScore && coins == _shownCoins) return false;
    if (score != _shownScore) ShowScore(_shownScore = score);
    if (coins != _shownCoins) ShowCoins(_shownCoins = coins);
    return true;
}

Routine SummaryScreen::PlaySummary() {
    const AlongCurve along{&countCurve};
    auto count = [this](float part) {
        ShowButtons(part);
        return ShowPart(part);
    };
    co_await CountUp(countDuration, along, countTickSound, tickSoundInterval, count);
    ShowSum();
    co_await Invite();
}

void SummaryScreen::OnCoverClicked() {
    StopRoutine(_summaryRoutine);
    cover->interactable = false;
    ShowSum();
    _summaryRoutine = StartRoutine(Invite(BetweenTaps));
}

void SummaryScreen::ShowSum() {
    _isCounting = false;
    ShowPart(1);
    if (runWay) runWay->Arrive();
    if (recordText) recordText->gameObject->SetActive(true);
}

Routine SummaryScreen::Invite(float duration) {
    const float lit = otherWays ? otherWays->alpha : 1;
    co_await TweenSteps(duration, [&](float part) { ShowButtons(Lerp(lit, 1.f, part)); });
    ShowButtons(1);
    if (cover) cover->gameObject->SetActive(false);
    PlaySfx(countCompleteSound.get());
    if (yourScoreText) {
        Routine slide = UIAnimator::AnimateMoveBy(yourScoreText->Transform(), {0, slideUpOffset}, slideUpDuration, {}, &slideUpCurve);
        co_await std::move(slide);
    }
    Button* next = _isLesson && lessonOverButton ? lessonOverButton.get() : restartButton.get();
    if (!next) co_return;
    Routine invitation = UIAnimator::AnimatePunch(RectTransform::Need(next->gameObject), InvitationScale, InvitationDuration);
    co_await std::move(invitation);
}

// ---- more coins for an ad ----

void SummaryScreen::OfferAd() {
    if (!watchAdButton) return;
    auto* ads = AdsManager::Instance.get();
    const AdPlacementConfig* placement = ads && gameOverPlacement ? ads->GetPlacementConfig(gameOverPlacement->placementId) : nullptr;
    bool offered = !_isLesson && placement && placement->enabled && ads->GetRemainingAdsToday(placement->PlacementId()) > 0;
    if (offered && (placement->minScoreRequired > 0 || placement->minPlayTimeSeconds > 0))
        offered = _result.score >= placement->minScoreRequired || _result.runTime >= placement->minPlayTimeSeconds;
    watchAdButton->gameObject->SetActive(offered);
    if (!offered) return;
    ads->PrepareRewarded(placement->PlacementId());       // so that it is ready once the player has read the summary
    Logger::LogInfo("GameOverScreen shown (requested rewarded load)", Tags::UI);
    watchAdButton->SetPlacement(gameOverPlacement.get());
}

void SummaryScreen::OnAdReward(int coins) {
    if (coins <= 0) return Logger::LogWarning("Ad reward failed (limit/config)", Tags::Ads);
    watchAdButton->gameObject->SetActive(false);
    if (auto* toasts = ToastManager::Instance.get())
        toasts->Show(Format("{0} +{1}", Localize("AD_REWARD_RECEIVED", "Reward received!"), coins), ToastManager::ToastType::Success);
    if (coinsText) CurrencyFX::PlayCoins(RectTransform::Of(watchAdButton->gameObject), coinsText->Transform(), coins);
    _summaryRoutine = StartRoutine(AddCoins(coins));
}

Routine SummaryScreen::AddCoins(int amount) {
    const int before = _result.coins;
    co_await RealSeconds{FirstCoinArrives};
    auto count = [&](float part) {
        ShowCoins(before + RoundHalfEven(part * float(amount)));
        return true;
    };
    const AlongCurve along{&countCurve};
    co_await CountUp(countDuration, along, countTickSound, tickSoundInterval, count);
    PlaySfx(countCompleteSound.get());
}

// ---- the buttons ----

void SummaryScreen::OnMainMenuClicked() {
    Logger::LogInfo("GameOver -> MainMenu", Tags::UI);
    TutorialLevelLauncher::ClearFlag();
    if (auto* time = TimeManager::Instance.get()) time->ForceResume();
    if (auto* screens = UIManager::Instance.get()) screens->HideAll();
    ShowScreen(ScreenNames::Loading, "MainMenu");
}

void SummaryScreen::OnRestartClicked() {
    Logger::LogInfo("GameOver -> Restart", Tags::UI);
    if (auto* time = TimeManager::Instance.get()) time->ForceResume();
    HideScreen(ScreenNames::Summary);
    if (auto* run = GameplayManager::Instance.get()) run->RestartLevel();
}
