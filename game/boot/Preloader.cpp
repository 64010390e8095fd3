#include "game/boot/Preloader.h"
#include "game/core/calls.h"
#include "game/ui/ScreenNames.h"

COMPONENT(Preloader)
void Preloader::Start() { ShowScreen(ScreenNames::Loading, "MainMenu"); }
