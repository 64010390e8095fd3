#include "game/debug/DebugMenuActivator.h"
#include "engine/base/time.h"
#include "game/core/Logger.h"
#include "game/core/SingleInstance.h"
#include "game/core/TimeManager.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/run/GameplayManager.h"

COMPONENT(DebugMenuActivator)
void DebugMenuActivator::Describe(Fields& f) { FIELDS(tapZoneSize, tapCountToActivate, tapResetTime, debugScreenPrefab); }

void DebugMenuActivator::Awake() { BecomeInstance(this); }

void DebugMenuActivator::Update() {
    if (_holdsPause && !_menu) ReleaseDebugPause();       // the menu was destroyed with its scene
    if (_taps.Done(tapZoneSize, tapCountToActivate, tapResetTime)) ShowDebugMenu();
}

void DebugMenuActivator::ShowDebugMenu() {
    if (!debugScreenPrefab) return Logger::LogError("[DebugMenuActivator] debugScreenPrefab is NOT assigned!", Tags::Debug);
    if (!_menu) {
        _menu = Instantiate(debugScreenPrefab.get())->GetComponent<DebugScreenDynamic>();
        _menu->SetContext(GameplayManager::Instance ? DebugContext::Gameplay : DebugContext::Menu);
        _menu->OnClosed.Add(this, &DebugMenuActivator::OnDebugScreenClosed);
    }
    _menu->gameObject->SetActive(true);
    ApplyDebugPause();
}

void DebugMenuActivator::OnDebugScreenClosed() {
    ReleaseDebugPause();
    Destroy(_menu->gameObject);
}

static bool IsRunPaused() { return GameplayManager::Instance && GameplayManager::Instance->State == GameplayState::Paused; }

void DebugMenuActivator::ApplyDebugPause() {
    if (std::exchange(_holdsPause, true)) return;
    _runWasPaused = IsRunPaused();
    if (TimeManager::Instance) TimeManager::Instance->PauseGame();
    else _previousTimeScale = std::exchange(Time::timeScale, 0.f);
}

void DebugMenuActivator::ReleaseDebugPause() {
    if (!std::exchange(_holdsPause, false)) return;
    if (_previousTimeScale) Time::timeScale = *std::exchange(_previousTimeScale, std::nullopt);
    else if (TimeManager::Instance) TimeManager::Instance->ResumeGame();
    if (!_runWasPaused && IsRunPaused()) GameplayManager::Instance->ResumeGame();   // paused from the menu
}
