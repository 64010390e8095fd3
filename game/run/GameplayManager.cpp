#include "game/run/GameplayManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/player/IPlayerController.h"
#include "game/run/SpeedController.h"

// The first few, so that the level and the player can be built and tested; the run's own file replaces this one.

bool GameplayManager::IsSuspendedState(GameplayState state) {
    return state == GameplayState::Paused || state == GameplayState::Continue || state == GameplayState::GameOver || state == GameplayState::LevelComplete;
}
bool GameplayManager::ShouldSimulateWorld() const { return State != GameplayState::None && !IsSuspendedState(State); }
void GameplayManager::RegisterStateListener(IGameplayStateListener* listener) {
    if (listener && std::ranges::find(_stateListeners, listener) == _stateListeners.end()) _stateListeners.push_back(listener);
}
void GameplayManager::UnregisterStateListener(IGameplayStateListener* listener) { std::erase(_stateListeners, listener); }
float GameplayManager::GlobalMoveSpeed() const { return _speed ? _speed->EffectiveScrollSpeed() : 0; }

GameplayManager::GameplayManager() = default;
GameplayManager::~GameplayManager() = default;
void GameplayManager::Awake() { Instance = this; }
void GameplayManager::OnEnable() {}
void GameplayManager::Update() {}
void GameplayManager::OnDisable() {}
void GameplayManager::OnApplicationPause(bool) {}
void GameplayManager::OnApplicationFocus(bool) {}
void GameplayManager::Describe(Fields&) {}
void ScrollServiceAdapter::SetSpeed(float) {}

bool GameplayManager::IsPreGamePhase() const { return State == GameplayState::Intro || State == GameplayState::PreGame || State == GameplayState::Continue; }
void GameplayManager::SetSpeedMultiplier(const std::string& key, float factor) { if (_speed) _speed->SetMultiplier(key, factor); }
void GameplayManager::RemoveSpeedMultiplier(const std::string& key) { if (_speed) _speed->RemoveMultiplier(key); }
void GameplayManager::RegisterPlayer(IPlayerController* player) { _player = player; }
void GameplayManager::LoseLife(const std::string&) { Events.RaiseLifeLost(); }
void GameplayManager::AddLocalCoins(int amount) { if (_wallet) _wallet->AddCoins(amount); }
void GameplayManager::AddLocalGems(int amount) { if (_wallet) _wallet->AddGems(amount); }
