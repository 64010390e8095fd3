// The menu scene's entry: opens the main menu, and asks about what the last run has brought.
#pragma once
#include "engine/scene/component.h"

class LoadingScreenConfigSO;

class MainMenuInitializer final : public Component {
public:
    Ref<LoadingScreenConfigSO> loadingBackgrounds;        // today's is read beside the menu, before a run needs it

    void Awake() override;
    void Describe(Fields& f);
private:
    Routine AskWhatIsOpen();                              // one thing after the other
    void PresentNewPet();
};
