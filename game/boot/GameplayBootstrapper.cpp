#include "game/boot/GameplayBootstrapper.h"
#include "engine/scene/world.h"
#include "game/core/IUIManager.h"
#include "game/core/Logger.h"
#include "game/core/PreloadState.h"
#include "game/core/ServiceLocator.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/IntroSequence.h"
#include "game/tutorial/TutorialLevelLauncher.h"

COMPONENT(GameplayBootstrapper)

void GameplayBootstrapper::Describe(Fields& f) { FIELDS(gameplayConfig, debugConfig, introSequence, overrideWithDebugConfig); }

// A gameplay scene that was opened directly loads the preloader first, which returns here if a debug configuration is set.
bool GameplayBootstrapper::HandlePreload() const {
    if (PreloadState::IsPreloadLoaded) return false;
    if (overrideWithDebugConfig && gameplayConfig) DebugGameConfigHolder::DebugConfig = gameplayConfig;
    World::LoadScene("Preloader");
    return true;
}

void GameplayBootstrapper::Awake() {
    if (HandlePreload()) return;
    auto* run = GameplayManager::Instance.get();
    if (!run) return Logger::LogError("[GameplayBootstrapper] Brak GameplayManager w scenie.", Tags::System);
    bool overridden = overrideWithDebugConfig && DebugGameConfigHolder::IsDebugMode();
    run->introSequence = introSequence ? introSequence.get() : FindFirst<IntroSequence>();
    run->debug.DebugConfig = debugConfig;
    if (TutorialLevelLauncher::IsTutorialRun) run->rules = RunRules::OfTutorial();
    else if (PlayerManager::Instance) run->CurrentGameMode = PlayerManager::Instance->SelectedGameMode;
    run->Bootstrap(overridden ? DebugGameConfigHolder::DebugConfig.get() : gameplayConfig.get(), ServiceLocator::Get<IUIManager>());
    run->InitializeAndStart();
}
