#include "game/run/RunLives.h"
#include "engine/base/time.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/camera/CameraManager.h"
#include "game/camera/CameraShake.h"
#include "game/core/IPlayerController.h"
#include "game/core/RunResult.h"
#include "game/core/calls.h"
#include "game/economy/UpgradeManager.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelGenerator.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerVfxController.h"
#include "game/run/ContinueScreenArgs.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunAnalytics.h"
#include "game/run/RunSessionManager.h"
#include "game/ui/ScreenNames.h"
#include "game/uifx/CurrencyFX.h"

namespace {
constexpr int ReviveLives = 1;
constexpr int XpShownByOffer = 250;                       // always the same, as runs earn no experience. The game's own offer doesn't show it
constexpr const char* CaughtReason = "collapse_caught";
constexpr float CaughtTime = 0.7f, CaughtShake = 1;       // seconds from the wall's touch to the end
constexpr int LongestSkip = 200;                          // the most units that the road skips until there is ground to revive on
}

void RunLives::Describe(Fields& f) { SHOW(_livesLostThisLevel, _revivedThisLevel, _gameOverReason); }

int RunLives::Starting() const { return std::min(_run.Tuning().startingLives + UpgradeManager::Level(UpgradeIds::ExtraLives), Max()); }
int RunLives::Max() const { return _run.Tuning().maxLives + UpgradeManager::Level(UpgradeIds::ExtraLives); }

double RunLives::SinceLastLoss() const { return Time::realtime - _lastLoss; }

// ---- taken and given ----

void RunLives::Lose(const std::string& cause) {
    if (_isCaught || _run.ending.IsWon() || IRun::IsSuspendedState(_run.State)) return;   // while the next scene loads, shots still fly
    _livesLostThisLevel++;
    _run.Events.RaiseLifeLost();
    RunAnalytics::TellLifeLost(_run, cause);
    RunSessionManager::Ensure().IncrementLivesLost();
    if (auto* difficulty = GameDifficultyManager::Instance.get()) difficulty->OnLifeLost();
    if (_run.fallOutDetector.IsInFallSequence()) _run.collapseChaser.OnPlayerFall(); else _run.collapseChaser.OnPlayerHit();
    if (!_run.rules.takesLives) return;
    SetLivesInternal(_run.Lives - ComputeDamage(), cause);
    if (_run.Lives <= 0) ResolveZeroLives();
}

int RunLives::ComputeDamage() const {
    if (GameplayModifierManager::Active(GameplayModifierType::OneHitKill)) return std::max(1, _run.Lives);
    return std::max(1, RoundHalfEven(GameplayModifierManager::Multiplier(GameplayModifierType::DoubleDamage)));
}

void RunLives::Kill(const std::string& reason) {
    _gameOverReason = reason.empty() ? "killed" : reason;
    SetLivesInternal(0, reason);
    GameOver();
}

// The world stops, and the wall takes the player apart before the run is over.
void RunLives::HandleCollapseCaught() {
    if (_isCaught) return;
    _isCaught = true;
    _run.Events.RaiseCollapseCaught();
    SetLivesInternal(0, CaughtReason);
    if (_run.scrollService) _run.scrollService->Pause();
    ShakeCamera(ShakeChannel::Hit, CaughtShake, CaughtTime);
    PlaySfx("hit");
    if (IPlayerController* player = _run.GetPlayer()) {
        player->ForceIdle();
        player->EnableAutoMode(true);                     // gestures are ignored from here on
        if (auto* effects = player->FindComponent<PlayerVfxController>()) effects->DissolveOut(CaughtTime);
    }
    _run.StartRoutine(EndCaught());
}

Routine RunLives::EndCaught() {
    co_await Seconds{CaughtTime};
    Kill(CaughtReason);
}

void RunLives::Add(int amount) {
    if (amount > 0) SetLivesInternal(_run.Lives + amount, "restore");
}

void RunLives::Set(int value) {
    int previous = _run.Lives;
    SetLivesInternal(value, "debug");
    if (_run.Lives <= 0 && previous > 0) ResolveZeroLives();
}

void RunLives::SetLivesInternal(int value, const std::string& cause) {
    int previous = std::exchange(_run.Lives, Clamp(value, 0, Max()));
    if (_run.Lives < previous) _lastLoss = Time::realtime;
    _run.Events.RaiseLivesChanged(_run.Lives);
    if (_run.Lives != previous) _run.Events.RaiseLivesChangedDetailed({previous, _run.Lives, cause});
}

// ---- the revive: one a level ----

void RunLives::ResolveZeroLives() {
    if (_revivedThisLevel) GameOver();
    else ShowContinueFlow();
}

void RunLives::ShowContinueFlow() {
    CurrencyFX::SettleAll();                              // coins that are still flying belong to the player
    _run.SetState(GameplayState::Continue);
    _run.SecureRun();
    AnalyticsManager::LogReviveOfferShown(RunSessionManager::Ensure().RunId);
    _run.ShowScreen(ScreenNames::Continue, ContinueScreenArgs{
        .OnContinue = _run.Callback(this, &RunLives::AcceptContinue),
        .OnTimeoutOrCancel = _run.Callback(this, &RunLives::DeclineContinue),
        .CountdownTime = _run.Tuning().continueCountdownTime,
        .LivesLost = Max() - _run.Lives,                   // a hit may have cost more than one
        .MaxLives = Max(),
        .DistanceReached = _run.Score,
        .CoinsEarned = _run.SessionBaseCoins(),
        .XpEarned = XpShownByOffer,
        .ProgressMeters = _run.Score});
}

// An answer counts once, and not after the run has gone on or ended: an advert may report late.
void RunLives::DeclineContinue() {
    if (_run.State != GameplayState::Continue) return;
    AnalyticsManager::LogReviveDeclined(RunSessionManager::Ensure().RunId);
    GameOver();
}

void RunLives::AcceptContinue() {
    if (_run.State != GameplayState::Continue) return;
    AnalyticsManager::LogReviveUsed(RunSessionManager::Ensure().RunId);
    _revivedThisLevel = true;
    PreparePlayerForRevive();
    _run.HideScreen(ScreenNames::Continue);
    _run.SetState(GameplayState::PreGame);
    if (_run.scrollService) _run.scrollService->Pause();   // until play goes on, as the player can't jump yet
    _run.ShowScreen(ScreenNames::CountDown, _run.Callback(this, &RunLives::CompleteRevive));
}

void RunLives::PreparePlayerForRevive() {
    _run.fallOutDetector.Reset();
    IPlayerController* player = _run.GetPlayer();
    if (!player) return;
    _run.SetPlayerPresent(true);
    for (int skipped = 0; _run.levelGenerator && skipped < LongestSkip; skipped++) {
        constexpr bool onPlatforms = false;                // platforms go on moving during the countdown, while the road waits
        if (_run.fallOutDetector.FindRespawnGround(_run, _run.PlayerTargetX, false, onPlatforms)) break;
        _run.levelGenerator->SkipAhead(1);
    }
    _run.TeleportPlayer(_run.playerSpawner.PlaceOnGround(), false, 0, true);
    if (auto* camera = CameraManager::Instance.get()) {
        camera->EnableFollow(true);
        camera->SetFollowTarget(player->SceneObject(), true);
    }
}

void RunLives::CompleteRevive() {
    SetLivesInternal(ReviveLives, "revive");
    if (_run.GetPlayer()) _run.GetPlayer()->SetInvincible(_run.Tuning().reviveInvincibilityDuration);
    _run.StartChase();                                    // the wall starts again from its full distance
    _run.SetState(GameplayState::Playing);
}

// ---- game over ----

void RunLives::GameOver() {
    if (_run.State == GameplayState::GameOver) return;
    RunResult result = _run.CollectResult(RunEnd::GameOver, std::exchange(_gameOverReason, "no_lives"));
    _run.SetState(GameplayState::GameOver);
    if (!result.IsRecord()) PlaySfx("game-over");
    _run.ending.Cancel();                                 // a lost level can't be completed any more
    _run.EndRun(result);
    _run.petSpawner.Remove(false);
    _run.Events.RaiseGameOver();
    _run.ShowScreen(ScreenNames::Summary);
}
