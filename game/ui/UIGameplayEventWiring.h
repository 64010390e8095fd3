// Opens and closes the screens of a run as it starts, pauses, goes on and ends. Follows whichever run manager is current.
#pragma once
#include "engine/base/event.h"

class IUIManager;

class UIGameplayEventWiring final : public Thing {
public:
    explicit UIGameplayEventWiring(IUIManager* uiManager);
private:
    void Attach();
    void Show(const char* id);
    void OnGameOver();
    void OnGamePaused();
    void OnGameResumed();
    void OnGameStarted();

    IUIManager* _uiManager;
    Subscriptions _heard;                                 // handlers of the current run's events
};
