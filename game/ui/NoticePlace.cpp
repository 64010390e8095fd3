#include "game/ui/NoticePlace.h"
#include "engine/base/time.h"
#include "engine/ui/canvas.h"
#include "game/core/TimeManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

static constexpr double MovesAfter = 0.1;                 // seconds of real time, as screens change in several steps

COMPONENT(NoticePlace)
void NoticePlace::Describe(Fields& f) { FIELDS(inRun, besideTopBar, elsewhere); }

// A notice that is just fading in or out isn't to be seen elsewhere.
bool NoticePlace::MayMove() const {
    bool isSeen = false, fades = false;
    for (const GameObject* notice : gameObject->Children()) {
        if (!notice->ActiveSelf()) continue;
        isSeen = true;
        if (auto group = notice->GetComponent<CanvasGroup>()) fades |= group->alpha < 1;
    }
    return !isSeen || (!fades && Time::realtime - _rightUntil > MovesAfter);
}

void NoticePlace::Update() {
    auto sees = [](const char* screen) { return UIManager::Instance->IsScreenActive(screen); };
    const bool isPaused = TimeManager::Instance && TimeManager::Instance->IsPaused();
    const bool seesRun = sees(ScreenNames::HUD) && !sees(ScreenNames::PauseMenu) && !sees(ScreenNames::ExploitReveal) && !sees(ScreenNames::ExploitOverflow)
        && (!isPaused || sees(ScreenNames::CountDown) || sees(ScreenNames::MicroGame));   // if the game is paused for anything else, a menu lies before it
    const bool seesTopBar = sees(ScreenNames::TopBar) && UIManager::Instance->GetOpenDialogsCount() == 0;
    GameObject* place = (seesRun ? inRun : seesTopBar ? besideTopBar : elsewhere).get();
    if (gameObject->Parent() == place) _rightUntil = Time::realtime;
    else if (MayMove()) gameObject->SetParent(place, false);
}
