#include "game/ui/NoticePlace.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

COMPONENT(NoticePlace)
void NoticePlace::Describe(Fields& f) { FIELDS(inRun, besideTopBar, elsewhere); }

void NoticePlace::Update() {
    const UIManager& screens = *UIManager::Instance;
    const bool seesRoad = screens.IsScreenActive(ScreenNames::HUD)
        && (Time::timeScale > 0 || screens.IsScreenActive(ScreenNames::CountDown));   // without a menu or a hack before it
    const bool seesTopBar = screens.IsScreenActive(ScreenNames::TopBar) && screens.GetOpenDialogsCount() == 0;
    GameObject* place = (seesRoad ? inRun : seesTopBar ? besideTopBar : elsewhere).get();
    if (gameObject->Parent() != place) gameObject->SetParent(place, false);
}
