#include "game/core/IRun.h"

bool IRun::IsPreGamePhase() const {
    return State == GameplayState::Intro || State == GameplayState::PreGame || State == GameplayState::Continue;
}

bool IRun::IsSuspendedState(GameplayState state) {
    return state == GameplayState::Paused || state == GameplayState::Continue || state == GameplayState::GameOver || state == GameplayState::LevelComplete;
}

bool IRun::ShouldSimulateWorld() const { return State != GameplayState::None && !IsSuspendedState(State); }
