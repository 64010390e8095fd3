#include "game/run/GameplayBootstrapper.h"
#include "game/camera/IntroSequence.h"
#include "game/core/Logger.h"
#include "game/core/ServiceLocator.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/ui/IUIManager.h"

COMPONENT(GameplayBootstrapper)

void GameplayBootstrapper::Describe(Fields& f) { FIELDS(gameplayConfig, introSequence, overrideWithDebugConfig); }

void GameplayBootstrapper::Awake() {
    auto* run = GameplayManager::Instance.get();
    if (!run) return Logger::LogError("[GameplayBootstrapper] Brak GameplayManager w scenie.", Tags::System);
    bool overridden = overrideWithDebugConfig && DebugGameConfigHolder::IsDebugMode();
    run->introSequence = introSequence ? introSequence.get() : FindFirst<IntroSequence>();
    run->Bootstrap(overridden ? DebugGameConfigHolder::DebugConfig.get() : gameplayConfig.get(), ServiceLocator::Get<IUIManager>());
    run->InitializeAndStart();
}
