// The summary of a run: score and coins count up, and a tap starts the next run. Shown at game over, and when the player leaves a run.
#pragma once
#include "game/core/RunResult.h"
#include "game/ui/AnimatedUIScreen.h"

class AdPlacementIdSO;
class Button;
class CanvasGroup;
class RewardedAdButton;
class RunWay;
class SoundEventSO;
class Text;

class SummaryScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnHide(const ScreenArgs& args) override;
    void OnClose(const ScreenArgs& args) override;
    void Describe(Fields& f);
protected:
    void OnShowCompleted() override;

private:
    std::string Title() const;
    std::string Number(int value) const;
    void ShowScore(int score);
    void ShowCoins(int coins);
    bool ShowPart(float part);
    Routine PlaySummary();
    void ShowSum();                                       // shows the final numbers and the next goal
    Routine Invite(float duration = 0);                   // lights the buttons up, and draws attention to the one for the next run
    void ShowButtons(float part);                         // 0: only the one that nobody presses by mistake; 1: all
    void OnCoverClicked();
    void OfferAd();
    void OnAdReward(int coins);
    Routine AddCoins(int amount);
    void OnMainMenuClicked();
    void OnRestartClicked();

    Ref<Text> title;                                      // hidden after the tutorial
    Ref<Text> scoreText, coinsText, gemsText, runTimeText, yourScoreText;
    Ref<Text> recordText;                                 // it shows the next goal or the new record
    Ref<Text> tipText;
    Ref<RunWay> runWay;                                   // moves as the score counts up
    Ref<Button> cover;                                    // covers the screen while it counts: a tap skips to the end
    Ref<CanvasGroup> wayOn, otherWays;                    // the button in the middle, and those beside it
    Ref<Button> mainMenuButton, restartButton;
    Ref<RewardedAdButton> watchAdButton;                  // pays once for each summary
    Ref<Button> lessonOverButton;                         // replaces the other buttons after the tutorial: opens the menu
    Ref<AdPlacementIdSO> gameOverPlacement;
    bool playSummarySequence = true;
    float countDuration = 0.8f;
    Curve countCurve = Curve::EaseInOut();
    float slideUpOffset = 60, slideUpDuration = 0.35f;    // how the line with the final score comes in
    Curve slideUpCurve = Curve::EaseInOut();
    Ref<SoundEventSO> countTickSound, countCompleteSound;
    float tickSoundInterval = 0.08f;
    bool useThousandsSeparator = true;

    RoutineHandle _summaryRoutine;
    RunResult _result;                                    // the run that is shown
    int _shownScore = -1, _shownCoins = -1;
    bool _isCounting = false;                             // also true before it starts to count
    bool _isLesson = false;                               // the run was the tutorial
};
