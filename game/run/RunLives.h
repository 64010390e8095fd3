// The player's lives in a level: what takes and gives them, the one revive, and the game over when there is none left.
#pragma once
#include "engine/scene/routine.h"
#include <string>

class Fields;
class GameplayManager;

class RunLives final : public Thing {
public:
    explicit RunLives(GameplayManager& run) : _run(run) {}
    int Starting() const;
    int Max() const;
    int LostThisLevel() const { return _livesLostThisLevel; }
    double SinceLastLoss() const;                         // seconds of real time
    bool HasUsedReviveThisLevel() const { return _revivedThisLevel; }

    void Lose(const std::string& cause);
    void Kill(const std::string& reason);                 // the player gets no revive offer
    void Add(int amount);
    void Set(int value);                                  // called by a developer's tool
    void HandleCollapseCaught();
    bool IsCaught() const { return _isCaught; }           // true if the wall has caught the player, before the run ends
    void GameOver();
    void Describe(Fields& f);
private:
    Routine EndCaught();
    int ComputeDamage() const;
    void SetLivesInternal(int value, const std::string& cause);
    void ResolveZeroLives();
    void ShowContinueFlow();
    void AcceptContinue();
    void DeclineContinue();
    void PreparePlayerForRevive();
    void CompleteRevive();

    GameplayManager& _run;
    int _livesLostThisLevel = 0;                          // counts hits, whatever each of them has cost
    double _lastLoss = -1e9;                              // real time
    bool _revivedThisLevel = false, _isCaught = false;
    std::string _gameOverReason = "no_lives";
};
