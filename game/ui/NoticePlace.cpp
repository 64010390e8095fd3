#include "game/ui/NoticePlace.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

COMPONENT(NoticePlace)
void NoticePlace::Describe(Fields& f) { FIELDS(inRun, besideTopBar, elsewhere); }

void NoticePlace::Update() {
    auto sees = [](const char* screen) { return UIManager::Instance->IsScreenActive(screen); };
    const bool seesRun = sees(ScreenNames::HUD) && !sees(ScreenNames::PauseMenu) && !sees(ScreenNames::ExploitReveal) && !sees(ScreenNames::ExploitOverflow)
        && (Time::timeScale > 0 || sees(ScreenNames::CountDown) || sees(ScreenNames::MicroGame));   // if time stands still for anything else, a menu lies before it
    const bool seesTopBar = sees(ScreenNames::TopBar) && UIManager::Instance->GetOpenDialogsCount() == 0;
    GameObject* place = (seesRun ? inRun : seesTopBar ? besideTopBar : elsewhere).get();
    if (gameObject->Parent() != place) gameObject->SetParent(place, false);
}
