// What the loading screen is shown with. Most callers give it the name of a scene only.
#pragma once
#include "engine/base/ref.h"
#include "game/core/GameplayState.h"
#include <optional>
#include <string>

class LevelConfigSO;

ENUM(LoadingReason, Unknown, StartGameplay, ReturnToMenu, Restart, Tutorial, SceneTransition);

struct LoadingScreenArgs {
    std::string SceneName = "Gameplay";
    std::optional<GameMode> Mode;
    Ref<LevelConfigSO> LevelConfig;
    bool IsTutorial = false;
    LoadingReason Reason = LoadingReason::Unknown;
    std::string DebugLabel;
    static LoadingScreenArgs Gameplay(const std::string& sceneName);   // these arguments are for the mode that the player has chosen
};
