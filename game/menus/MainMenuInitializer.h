// The menu scene's entry point: opens the main menu, and offers the card and the pet that the player has won in the last run.
#pragma once
#include "engine/scene/component.h"

class LoadingScreenConfigSO;

class MainMenuInitializer final : public Component {
public:
    static inline bool opensLevelMap = false;             // set before the scene is loaded: the level selection then opens at once
    Ref<LoadingScreenConfigSO> loadingBackgrounds;        // today's is loaded in the background while the menu is open, before a run needs it

    void Awake() override;
    void Describe(Fields& f);
private:
    Routine AskWhatIsOpen(bool opensMap);                 // shows one dialog after the other
    void PresentNewPet();
};
