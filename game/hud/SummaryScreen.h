// How the run went: score and coins count up, and a tap begins the next one. Shown at game over, and when the player leaves a run.
#pragma once
#include "game/core/RunResult.h"
#include "game/ui/AnimatedUIScreen.h"

class AdPlacementIdSO;
class Button;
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
    std::string Number(int value) const;
    void ShowScore(int score);
    void ShowCoins(int coins);
    bool ShowPart(float part);
    std::string NextGoal() const;
    Routine PlaySummary();
    void ShowSum();                                       // all of it: from now on the buttons answer
    Routine Invite();                                     // to the next run
    void OnCoverClicked();
    void OfferAd();
    void OnAdReward(int coins);
    Routine AddCoins(int amount);
    void OnMainMenuClicked();
    void OnRestartClicked();

    Ref<GameObject> title;                                // not above the praise for a lesson
    Ref<Text> scoreText, coinsText, gemsText, runTimeText, yourScoreText;
    Ref<Text> recordText;                                 // what was nearly reached, or the record
    Ref<RunWay> runWay;                                   // grows with the score
    Ref<Button> cover;                                    // over all others while it counts: a tap jumps to the end of that
    Ref<Button> mainMenuButton, restartButton;
    Ref<RewardedAdButton> watchAdButton;                  // pays once for each summary
    Ref<Button> lessonOverButton;                         // after the first lesson in place of these: to the menu
    Ref<AdPlacementIdSO> gameOverPlacement;
    bool playSummarySequence = true;
    float countDuration = 0.8f;
    Curve countCurve = Curve::EaseInOut();
    float slideUpOffset = 60, slideUpDuration = 0.35f;    // of the line with the final score
    Curve slideUpCurve = Curve::EaseInOut();
    Ref<SoundEventSO> countTickSound, countCompleteSound;
    float tickSoundInterval = 0.08f;
    bool useThousandsSeparator = true;

    RoutineHandle _summaryRoutine;                        // counts up
    RunResult _result;                                    // what it shows
    int _shownScore = -1, _shownCoins = -1;
    bool _isCounting = false;                             // or about to
    bool _isLesson = false;                               // that has ended
};
