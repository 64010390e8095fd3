// How a level starts: the run session and the choice of modifiers, the player, the camera that comes in while the countdown
// runs, and control handed over once both are done.
#pragma once
#include "engine/scene/routine.h"

class GameplayManager;

class LevelStart {
public:
    explicit LevelStart(GameplayManager& run) : _run(run) {}
    void Begin();                                         // does the same for the first level of a run and for every later one
    // The rules with which play began. Later changes come from power-ups, or from a card for the next level.
    int ModifierImpact = 0, ModifiersUsed = 0;
private:
    void TrySpawn(const char* what, const char* textForPlayer, const std::function<void()>& spawn);
    void Proceed();                                       // called after the choice of modifiers
    void AddRoadOfRules();                                // the segments that the active modifiers bring along
    void StartIntro();
    void FinishIntro();
    void FollowPlayer(bool atOnce);
    Routine ShowCountDownAfter(float realSeconds);
    void ShowCountDown();
    void OnCountdownCompleted();
    void TryGivePlayerControl();

    GameplayManager& _run;
    bool _introCompleted = false, _countdownCompleted = false;
};
