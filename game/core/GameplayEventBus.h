// The events of a run, for the HUD, the player, screen effects and trackers. Each run manager has its own.
#pragma once
#include "engine/base/event.h"
#include <string>

class PowerUpBaseSO;

class GameplayEventBus : public Thing {
public:
    struct LivesChangedArgs {
        int PreviousLives = 0, CurrentLives = 0;
        std::string Cause;                                // "collapse_caught", "restore", "revive" or what hit the player
        int Delta() const { return CurrentLives - PreviousLives; }
        bool Decreased() const { return Delta() < 0; }
    };

    // If a handler throws, that is reported, and the others are still called. The Raise functions can be subscribed to events of the run's parts.
    Event<int> OnScoreChanged;                            void RaiseScoreChanged(int score) { OnScoreChanged(score); }
    Event<int> OnLivesChanged;                            void RaiseLivesChanged(int lives) { OnLivesChanged(lives); }
    Event<const LivesChangedArgs&> OnLivesChangedDetailed;   void RaiseLivesChangedDetailed(const LivesChangedArgs& args) { OnLivesChangedDetailed(args); }
    Event<const std::string&, int> OnLocalCurrencyChanged;   void RaiseLocalCurrencyChanged(const std::string& currencyId, int value) { OnLocalCurrencyChanged(currencyId, value); }
    Event<const std::string&, int> OnCurrencyCollected;   void RaiseCurrencyCollected(const std::string& currencyId, int amount) { OnCurrencyCollected(currencyId, amount); }
    Event<> OnGameOver;                                   void RaiseGameOver() { OnGameOver(); }
    Event<> OnGameStarted;                                void RaiseGameStarted() { OnGameStarted(); }
    Event<> OnGamePaused;                                 void RaiseGamePaused() { OnGamePaused(); }
    Event<> OnGameResumed;                                void RaiseGameResumed() { OnGameResumed(); }
    Event<> OnLevelCompleted;                             void RaiseLevelCompleted() { OnLevelCompleted(); }
    Event<> OnLifeLost;                                   void RaiseLifeLost() { OnLifeLost(); }
    Event<> OnEnemyKilled;                                void RaiseEnemyKilled() { OnEnemyKilled(); }
    Event<> OnIntroStarted;                               void RaiseIntroStarted() { OnIntroStarted(); }
    Event<> OnIntroCompleted;                             void RaiseIntroCompleted() { OnIntroCompleted(); }
    Event<> OnPlayerControlEnabled;                       void RaisePlayerControlEnabled() { OnPlayerControlEnabled(); }
    Event<PowerUpBaseSO*> OnPowerUpActivated;             void RaisePowerUpActivated(PowerUpBaseSO* powerUp) { OnPowerUpActivated(powerUp); }
    Event<PowerUpBaseSO*> OnPowerUpDeactivated;           void RaisePowerUpDeactivated(PowerUpBaseSO* powerUp) { OnPowerUpDeactivated(powerUp); }
    Event<PowerUpBaseSO*> OnPowerUpCollected;             void RaisePowerUpCollected(PowerUpBaseSO* powerUp) { OnPowerUpCollected(powerUp); }
    Event<> OnLevelsUnlocked;                             void RaiseLevelsUnlocked() { OnLevelsUnlocked(); }
    Event<> OnCollapseCaught;                             void RaiseCollapseCaught() { OnCollapseCaught(); }
    Event<float> OnCollapseGapChanged;                    void RaiseCollapseGapChanged(float gap) { OnCollapseGapChanged(gap); }
    Event<bool> OnCollapseWarningChanged;                 void RaiseCollapseWarningChanged(bool warning) { OnCollapseWarningChanged(warning); }
    Event<bool> OnCollapseCriticalChanged;                void RaiseCollapseCriticalChanged(bool critical) { OnCollapseCriticalChanged(critical); }

    void RaiseLocalCoinsChanged(int coins) { RaiseLocalCurrencyChanged("coin", coins); }
    void RaiseLocalGemsChanged(int gems) { RaiseLocalCurrencyChanged("gem", gems); }
    void RaiseCoinCollected(int coins) { RaiseCurrencyCollected("coin", coins); }
    void RaiseGemCollected(int gems) { RaiseCurrencyCollected("gem", gems); }
};
