#include "game/ui/UIGameplayEventWiring.h"
#include "game/core/IRun.h"
#include "game/core/IUIManager.h"
#include "game/ui/ScreenNames.h"

UIGameplayEventWiring::UIGameplayEventWiring(IUIManager* uiManager) : _uiManager(uiManager) {
    IRun::OnGameplayManagerCreated.Add(this, &UIGameplayEventWiring::Attach);
    Attach();
}

void UIGameplayEventWiring::Attach() {
    _heard.Clear();
    if (!IRun::Current()) return;
    GameplayEventBus& events = IRun::Current()->Events;
    _heard.Add(events.OnGameOver, this, &UIGameplayEventWiring::OnGameOver);
    _heard.Add(events.OnGamePaused, this, &UIGameplayEventWiring::OnGamePaused);
    _heard.Add(events.OnGameResumed, this, &UIGameplayEventWiring::OnGameResumed);
    _heard.Add(events.OnGameStarted, this, &UIGameplayEventWiring::OnGameStarted);
}

// Screens that the game doesn't have are skipped.
void UIGameplayEventWiring::Show(const char* id) { if (_uiManager->HasScreen(id)) _uiManager->Show(id); }

void UIGameplayEventWiring::OnGameOver() { Show(ScreenNames::Summary); }
void UIGameplayEventWiring::OnGamePaused() { Show(ScreenNames::PauseMenu); }
void UIGameplayEventWiring::OnGameResumed() { if (_uiManager->HasScreen(ScreenNames::PauseMenu)) _uiManager->Hide(ScreenNames::PauseMenu); }
void UIGameplayEventWiring::OnGameStarted() { Show(ScreenNames::HUD); }
