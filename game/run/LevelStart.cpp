#include "game/run/LevelStart.h"
#include "engine/base/format.h"
#include "engine/scene/object.h"
#include "game/camera/CameraManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/TimeManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/background/BackgroundManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerVfxController.h"
#include "game/run/ExploitOffer.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/IntroSequence.h"
#include "game/run/ModifierVisualApplier.h"
#include "game/run/RunAnalytics.h"
#include "game/run/RunSessionManager.h"
#include "game/ui/ScreenNames.h"

static constexpr float UsualCameraZ = -10;

// The run session tells whether this is the first level of a run.
void LevelStart::Begin() {
    if (TimeManager::Instance) TimeManager::Instance->ResetTimeScale();
    _run.debug.ApplyTime();
    auto& session = RunSessionManager::Ensure();
    if (!session.RunActive) {
        session.BeginRun();
        RunAnalytics::TellRunStart(_run);
    }
    RunAnalytics::TellLevelStart(_run);
    _run.Lives = session.HasPreservedLives() ? session.SessionLives : _run.GetStartingLives();
    _run.Events.RaiseScoreChanged(_run.Score);
    _run.Events.RaiseLivesChanged(_run.Lives);

    if (_run.levelConfig) _run.levelConfig->ApplyBackgroundColor();   // before the backdrop, which may have its own
    _run.backgroundManager->Apply(_run.levelConfig.get());
    if (_run.levelConfig) _run.levelConfig->ApplyPostProcessing();

    bool choosesModifiers = _run.CurrentGameMode == GameMode::Modifiers && _run.HasScreen(ScreenNames::ModifierSelect);
    if (choosesModifiers) _run.ShowScreen(ScreenNames::ModifierSelect, _run.Callback(this, &LevelStart::Proceed));
    else Proceed();
}

// Without a player or a pet, the rest still starts.
void LevelStart::TrySpawn(const char* what, const char* textForPlayer, const std::function<void()>& spawn) {
    try { spawn(); }
    catch (const std::exception& e) {
        _run.ErrorHandler.ReportCriticalError(Format("GameplayManager: Exception in {0}: {1}", what, e.what()), std::string(textForPlayer) + e.what());
    }
}

void LevelStart::Proceed() {
    AddRoadOfRules();
    TrySpawn("SpawnPlayer", "Wyjątek przy spawnie gracza: ", [&] { _run.playerSpawner.Spawn(); });
    TrySpawn("SpawnPet", "Wyjątek przy spawnie peta: ", [&] { _run.petSpawner.Spawn(); });
    if (ModifierVisualApplier::Instance) ModifierVisualApplier::Instance->RefreshActiveEffects();
    _run.SetState(GameplayState::PreGame);
    _run.Events.RaiseGameStarted();
    StartIntro();
}

void LevelStart::AddRoadOfRules() {
    auto* rules = GameplayModifierManager::Instance.get();
    if (!rules || !_run.levelGenerator) return;
    for (auto* rule : rules->ActiveModifiers()) if (rule->road) _run.levelGenerator->QueueStartupSequence(rule->road.get());
}

// The camera comes in while the character appears. The countdown begins so early that both end together.
void LevelStart::StartIntro() {
    IPlayerController* player = _run.GetPlayer();
    auto* effects = player ? player->FindComponent<PlayerVfxController>() : nullptr;
    IntroSequence* sequence = _run.introSequence.get();
    const IntroSettingsSO* intro = sequence ? sequence->settings.get() : nullptr;
    auto* cameras = CameraManager::Instance.get();
    _introCompleted = _countdownCompleted = false;
    if (!intro || !intro->enabled) {
        if (cameras) {                                    // the last scene may have ended in the middle of a movement
            cameras->SetState(CameraState::Gameplay);
            cameras->SetZoomImmediate(cameras->BaseZ());
        }
        FollowPlayer(true);
        if (intro) sequence->Play(0, effects, {});
        _introCompleted = true;
        return ShowCountDown();
    }
    _run.SetState(GameplayState::Intro);
    _run.Events.RaiseIntroStarted();
    _run.StartRoutine(ShowCountDownAfter(intro->delay + intro->duration - _run.Tuning().countdownReadyDuration));
    if (cameras) cameras->SetState(CameraState::Intro);
    sequence->Play(cameras && cameras->Settings() ? cameras->BaseZ() : UsualCameraZ, effects, _run.Callback(this, &LevelStart::FinishIntro));
}

void LevelStart::FinishIntro() {
    _run.Events.RaiseIntroCompleted();
    if (auto* cameras = CameraManager::Instance.get()) cameras->SetState(CameraState::Gameplay);
    FollowPlayer(false);                                  // on a road that rises, the camera is still on its way up
    _introCompleted = true;
    if (!_countdownCompleted) _run.SetState(GameplayState::PreGame);
    TryGivePlayerControl();
}

void LevelStart::FollowPlayer(bool atOnce) {
    auto* cameras = CameraManager::Instance.get();
    if (cameras && _run.GetPlayer()) cameras->SetFollowTarget(_run.GetPlayer()->SceneObject(), atOnce);
}

Routine LevelStart::ShowCountDownAfter(float realSeconds) {
    if (realSeconds > 0) co_await RealSeconds{realSeconds};
    ShowCountDown();
}

void LevelStart::ShowCountDown() { _run.ShowScreen(ScreenNames::CountDown, _run.Callback(this, &LevelStart::OnCountdownCompleted)); }

void LevelStart::OnCountdownCompleted() {
    _countdownCompleted = true;
    TryGivePlayerControl();
}

void LevelStart::TryGivePlayerControl() {
    if (!_introCompleted || !_countdownCompleted) return;
    _run.SetState(GameplayState::Playing);
    ExploitOffer::UseUp();
    if (auto* modifiers = GameplayModifierManager::Instance.get()) {
        ModifierImpact = modifiers->TotalImpact();
        ModifiersUsed = modifiers->UniqueModifiersUsed();
    }
    if (GameplayModifierManager::Active(GameplayModifierType::InvincibleStart) && _run.GetPlayer())
        _run.GetPlayer()->Protect(GameplayModifierManager::Instance->GetModifier(GameplayModifierType::InvincibleStart)->value);
    _run.StartChase();
    _run.Events.RaisePlayerControlEnabled();
}
