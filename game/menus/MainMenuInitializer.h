// The menu scene's entry: opens the main menu, and asks about what the last run has brought.
#pragma once
#include "engine/scene/component.h"

class MainMenuInitializer final : public Component {
public:
    void Awake() override;
private:
    Routine AskWhatIsOpen();                              // one thing after the other
    void PresentNewPet();
};
