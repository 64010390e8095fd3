// Lives, the revive offer and game over.
#include "game/camera/CameraManager.h"
#include "game/core/TimeManager.h"
#include "game/level/LevelGenerator.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerController.h"
#include "game/run/ContinueScreenArgs.h"
#include "game/run/GameDifficultyManager.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"

namespace {
constexpr int ReviveLives = 1;
constexpr int XpShownByOffer = 250;
constexpr int LongestSkip = 60;                           // units to look ahead for ground to revive on

void ClearModifiers() {
    if (GameplayModifierManager::Instance) GameplayModifierManager::Instance->Clear();
}
}

int GameplayManager::GetStartingLives() const { return std::min(Tuning().startingLives, GetMaxLives()); }
int GameplayManager::GetMaxLives() const { return Tuning().maxLives; }

void GameplayManager::LoseLife(const std::string& cause) {
    if (State == GameplayState::Outro || State == GameplayState::GameOver || State == GameplayState::LevelComplete) return;   // too late to matter
    _livesLostThisLevel++;
    Events.RaiseLifeLost();
    if (auto* session = RunSessionManager::Instance.get()) session->IncrementLivesLost();
    if (auto* difficulty = GameDifficultyManager::Instance.get()) difficulty->OnLifeLost();
    if (fallOutDetector.IsInFallSequence()) collapseChaser.OnPlayerFall(); else collapseChaser.OnPlayerHit();
    SetLivesInternal(Lives - ComputeDamage(), cause);
    if (Lives <= 0) ResolveZeroLives();
}

int GameplayManager::ComputeDamage() const {
    if (GameplayModifierManager::Active(GameplayModifierType::OneHitKill)) return std::max(1, Lives);
    return std::max(1, RoundHalfEven(GameplayModifierManager::Multiplier(GameplayModifierType::DoubleDamage)));
}

void GameplayManager::KillPlayer(const std::string& reason) {
    _gameOverReason = reason.empty() ? "killed" : reason;
    SetLivesInternal(0, reason);
    GameOver();
}

void GameplayManager::HandleCollapseCaught() {
    Events.RaiseCollapseCaught();
    KillPlayer("collapse_caught");
}

void GameplayManager::AddLives(int amount) {
    if (amount > 0) SetLivesInternal(Lives + amount, "restore");
}

void GameplayManager::SetLives(int value) {
    int previous = Lives;
    SetLivesInternal(value, "debug");
    if (Lives <= 0 && previous > 0) ResolveZeroLives();
}

void GameplayManager::SetLivesInternal(int value, const std::string& cause) {
    int previous = Lives;
    Lives = Clamp(value, 0, GetMaxLives());
    Events.RaiseLivesChanged(Lives);
    if (Lives != previous) Events.RaiseLivesChangedDetailed({previous, Lives, cause});
}

// One revive a level.
void GameplayManager::ResolveZeroLives() {
    if (_revivedThisLevel) GameOver();
    else ShowContinueFlow();
}

void GameplayManager::ShowContinueFlow() {
    SetState(GameplayState::Continue);
    auto* session = RunSessionManager::Instance.get();
    ShowScreen("Continue", ContinueScreenArgs{
        .OnContinue = Callback(&GameplayManager::AcceptContinue),
        .OnTimeoutOrCancel = Callback(&GameplayManager::DeclineContinue),
        .CountdownTime = Tuning().continueCountdownTime,
        .LivesLost = session ? session->TotalLivesLost : 0,
        .MaxLives = GetMaxLives(),
        .DistanceReached = Score,
        .CoinsEarned = SessionBaseCoins(),
        .XpEarned = XpShownByOffer,
        .ProgressMeters = Score});
}

// An answer counts once, and not after the run has gone on or ended: an advert may report late.
void GameplayManager::DeclineContinue() {
    if (State == GameplayState::Continue) GameOver();
}

void GameplayManager::AcceptContinue() {
    if (State != GameplayState::Continue) return;
    _revivedThisLevel = true;
    PreparePlayerForRevive();
    HideScreen("Continue");
    SetState(GameplayState::PreGame);
    if (scrollService) scrollService->Pause();            // until it plays again: nobody could jump over what comes
    ShowScreen("CountDown", Callback(&GameplayManager::CompleteRevive));
}

void GameplayManager::PreparePlayerForRevive() {
    fallOutDetector.Reset();
    if (!_player) return;
    SetPlayerPresent(true);
    if (auto* camera = CameraManager::Instance.get()) {
        camera->EnableFollow(true);
        camera->SetFollowTarget(_player->SceneObject(), true);
    }
    for (int skipped = 0; levelGenerator && skipped < LongestSkip; skipped++) {
        if (fallOutDetector.FindRespawnGround(*this, PlayerTargetX, false)) break;
        levelGenerator->SkipAhead(1);
    }
    TeleportPlayer({PlayerTargetX, FindFirstSegmentGroundY(PlayerTargetX) + SpawnHeight()}, false, 0, true);
}

void GameplayManager::CompleteRevive() {
    SetLivesInternal(ReviveLives, "revive");
    if (_player) _player->SetInvincible(Tuning().reviveInvincibilityDuration);
    SetState(GameplayState::Playing);
}

void GameplayManager::GameOver() {
    if (State == GameplayState::GameOver) return;
    SetState(GameplayState::GameOver);
    CancelEnding();                                       // a lost level can't be completed any more
    ClearModifiers();
    _gameOverReason = "no_lives";
    if (auto* session = RunSessionManager::Instance.get()) session->EndRun();
    Events.RaiseGameOver();
    ShowScreen("Summary");
}

// From the pause menu. The run stays paused behind the summary.
void GameplayManager::ExitToMenuWithSave() {
    _scoringActive = false;
    ClearModifiers();
    if (TimeManager::Instance) TimeManager::Instance->ResetTimeScale();
    if (auto* session = RunSessionManager::Instance.get()) session->EndRun();
    ShowScreen("Summary");
    HideScreen("HUD");
}
