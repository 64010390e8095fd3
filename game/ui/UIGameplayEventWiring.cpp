#include "game/ui/UIGameplayEventWiring.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

UIGameplayEventWiring::UIGameplayEventWiring(UIManager* uiManager) : _uiManager(uiManager) {
    GameplayManager::OnGameplayManagerCreated.Add(this, &UIGameplayEventWiring::Attach);
    Attach();
}

void UIGameplayEventWiring::Attach() {
    Detach();
    _currentGM = GameplayManager::Instance;
    if (!_currentGM) return;
    GameplayEventBus& events = _currentGM->Events;
    events.OnGameOver.Add(this, &UIGameplayEventWiring::OnGameOver);
    events.OnGamePaused.Add(this, &UIGameplayEventWiring::OnGamePaused);
    events.OnGameResumed.Add(this, &UIGameplayEventWiring::OnGameResumed);
    events.OnGameStarted.Add(this, &UIGameplayEventWiring::OnGameStarted);
}

void UIGameplayEventWiring::Detach() {
    if (!_currentGM) return;
    GameplayEventBus& events = _currentGM->Events;
    events.OnGameOver.Remove(this, &UIGameplayEventWiring::OnGameOver);
    events.OnGamePaused.Remove(this, &UIGameplayEventWiring::OnGamePaused);
    events.OnGameResumed.Remove(this, &UIGameplayEventWiring::OnGameResumed);
    events.OnGameStarted.Remove(this, &UIGameplayEventWiring::OnGameStarted);
    _currentGM = nullptr;
}

// A run does without the screens that the game doesn't have.
void UIGameplayEventWiring::Show(const char* id) { if (_uiManager->HasScreen(id)) _uiManager->Show(id); }

void UIGameplayEventWiring::OnGameOver() { Show(ScreenNames::Summary); }
void UIGameplayEventWiring::OnGamePaused() { Show(ScreenNames::PauseMenu); }
void UIGameplayEventWiring::OnGameResumed() { if (_uiManager->HasScreen(ScreenNames::PauseMenu)) _uiManager->Hide(ScreenNames::PauseMenu); }
void UIGameplayEventWiring::OnGameStarted() { Show(ScreenNames::HUD); }
