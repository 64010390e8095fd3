#include "game/menus/MainMenuInitializer.h"
#include "engine/scene/world.h"
#include "game/core/PreloadState.h"
#include "game/core/calls.h"
#include "game/ui/ScreenNames.h"

COMPONENT(MainMenuInitializer)

void MainMenuInitializer::Awake() {
    if (!PreloadState::IsPreloadLoaded) return World::LoadScene("Preloader");
    ShowScreen(ScreenNames::MainMenu);
    ShowScreen(ScreenNames::TopBar);
}
