#include "game/run/GameplayBootstrapper.h"
#include "engine/storage/storage.h"
#include "game/core/IUIManager.h"
#include "game/core/Logger.h"
#include "game/core/ServiceLocator.h"
#include "game/level/LevelConfigSO.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/IntroSequence.h"

COMPONENT(GameplayBootstrapper)

static constexpr const char* FirstStepsKey = "Tutorial_FirstSteps_Done";

void GameplayBootstrapper::Describe(Fields& f) { FIELDS(gameplayConfig, introSequence, overrideWithDebugConfig, knownLevel, firstStepsLength); }

void GameplayBootstrapper::Awake() {
    auto* run = GameplayManager::Instance.get();
    if (!run) return Logger::LogError("[GameplayBootstrapper] Brak GameplayManager w scenie.", Tags::System);
    if (knownLevel && Preferences::GetInt(FirstStepsKey)) run->levelConfig = knownLevel;
    IRun::OnResult.Add(this, &GameplayBootstrapper::RememberFirstSteps);
    bool overridden = overrideWithDebugConfig && DebugGameConfigHolder::IsDebugMode();
    run->introSequence = introSequence ? introSequence.get() : FindFirst<IntroSequence>();
    run->Bootstrap(overridden ? DebugGameConfigHolder::DebugConfig.get() : gameplayConfig.get(), ServiceLocator::Get<IUIManager>());
    run->InitializeAndStart();
}

void GameplayBootstrapper::RememberFirstSteps(const RunResult& result) {
    if (result.score < firstStepsLength || Preferences::GetInt(FirstStepsKey)) return;
    Preferences::SetInt(FirstStepsKey, 1);
    Preferences::Save();
}
