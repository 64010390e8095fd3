#include "game/hud/SummaryScreen.h"
#include "engine/base/format.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/IconTags.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/TimeManager.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIAnimator.h"
#include "game/ui/UIManager.h"

namespace {
constexpr float InvitationScale = 1.06f, InvitationDuration = 0.3f;   // of the button that starts the next run

void SetText(const Ref<Text>& label, const std::string& text) { if (label) label->text = text; }
}

COMPONENT(SummaryScreen)
void SummaryScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(scoreText, coinsText, gemsText, runTimeText, yourScoreText, mainMenuButton, restartButton, playSummarySequence, countDuration, countCurve,
           slideUpOffset, slideUpDuration, slideUpCurve, countTickSound, countCompleteSound, tickSoundInterval, useThousandsSeparator);
}

// ---- the life of the screen ----

void SummaryScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (mainMenuButton) mainMenuButton->onClick.Add(this, &SummaryScreen::OnMainMenuClicked);
    if (restartButton) restartButton->onClick.Add(this, &SummaryScreen::OnRestartClicked);
}

void SummaryScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    if (auto* time = TimeManager::Instance.get()) time->PauseGame();
    auto* run = GameplayManager::Instance.get();
    if (!run) return;
    _result = run->Result();
    ShowScore(playSummarySequence ? 0 : _result.score);
    ShowCoins(playSummarySequence ? 0 : _result.coins);
    SetText(gemsText, Number(_result.gems));
    int seconds = std::max(0, RoundHalfEven(_result.runTime));
    SetText(runTimeText, Format("{0} {1:00}:{2:00}", IconTags::Time, seconds / 60, seconds % 60));
}

void SummaryScreen::OnShowCompleted() {
    if (!playSummarySequence) return;
    StopRoutine(_summaryRoutine);
    _summaryRoutine = StartRoutine(PlaySummary());
}

void SummaryScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    StopRoutine(_summaryRoutine);
}

void SummaryScreen::OnClose(const ScreenArgs&) { SaveProfile(); }

// ---- the numbers ----

std::string SummaryScreen::Number(int value) const { return Format(useThousandsSeparator ? "{0:N0}" : "{0}", value); }

void SummaryScreen::ShowScore(int score) {
    std::string number = Number(score);
    SetText(scoreText, IconTags::Score + (" " + number));
    SetText(yourScoreText, Localize("SUMMARY_YOUR_SCORE", "YOUR SCORE") + ": " + number);
}

void SummaryScreen::ShowCoins(int coins) {
    int bonus = coins > 0 ? _result.coins - _result.baseCoins : 0;
    SetText(coinsText, IconTags::Coin + Number(coins) + (bonus > 0 ? Format(" (+{0})", bonus) : ""));
}

Routine SummaryScreen::PlaySummary() {
    const int score = _result.score, coins = _result.coins;
    int shownScore = -1, shownCoins = -1;
    double lastTick = Time::unscaledTime;
    auto count = [&](float t) {
        float part = Clamp01(countCurve.Evaluate(Clamp01(t)));
        int nowScore = RoundHalfEven(part * float(score)), nowCoins = RoundHalfEven(part * float(coins));
        if (nowScore == shownScore && nowCoins == shownCoins) return;
        if (nowScore != shownScore) ShowScore(shownScore = nowScore);
        if (nowCoins != shownCoins) ShowCoins(shownCoins = nowCoins);
        if (Time::unscaledTime - lastTick < tickSoundInterval) return;
        lastTick = Time::unscaledTime;
        PlaySfx(countTickSound.get());
    };
    co_await TweenSteps(countDuration, count);
    ShowScore(score);
    ShowCoins(coins);
    PlaySfx(countCompleteSound.get());

    if (yourScoreText) {
        Routine slide = UIAnimator::AnimateMoveBy(yourScoreText->Transform(), {0, slideUpOffset}, slideUpDuration, {}, &slideUpCurve);
        co_await std::move(slide);
    }
    if (restartButton) {
        Routine invitation = UIAnimator::AnimatePunch(RectTransform::Need(restartButton->gameObject), InvitationScale, InvitationDuration);
        co_await std::move(invitation);
    }
}

// ---- and on ----

void SummaryScreen::OnMainMenuClicked() {
    Logger::LogInfo("GameOver -> MainMenu", Tags::UI);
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
