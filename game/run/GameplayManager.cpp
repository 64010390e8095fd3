#include "game/run/GameplayManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/run/SpeedController.h"

// The first few, so that the level can be built and tested; the run's own file replaces this one.

bool GameplayManager::IsSuspendedState(GameplayState state) {
    return state == GameplayState::Paused || state == GameplayState::Continue || state == GameplayState::GameOver || state == GameplayState::LevelComplete;
}
bool GameplayManager::ShouldSimulateWorld() const { return State != GameplayState::None && !IsSuspendedState(State); }
void GameplayManager::RegisterStateListener(IGameplayStateListener* listener) {
    if (listener && std::ranges::find(_stateListeners, listener) == _stateListeners.end()) _stateListeners.push_back(listener);
}
void GameplayManager::UnregisterStateListener(IGameplayStateListener* listener) { std::erase(_stateListeners, listener); }
float GameplayManager::GlobalMoveSpeed() const { return _speed ? _speed->EffectiveScrollSpeed() : 0; }
