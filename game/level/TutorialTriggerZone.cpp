#include "game/level/TutorialTriggerZone.h"
#include "engine/physics/collider.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SoundEventSO.h"

static constexpr Vec2 UsualSize{2, 4};

Vec2 TutorialTriggerZone::GetTriggerSize() const {
    auto box = GetComponent<BoxCollider>();
    return box ? box->size : UsualSize;
}

// A tip stops time until the player makes its move, so it only comes while he can make one.
static bool HasControl() {
    IRun* run = IRun::Current();
    IPlayerController* player = run ? run->GetPlayer() : nullptr;
    return !run || (run->AllowsPlayerInput() && !(player && (player->IsAutoModeEnabled() || player->IsRunOutActive())));
}

void TutorialTriggerZone::OnTriggerEnter(Collider& other) {
    auto* lessons = ServiceLocator::Get<ITutorial>();
    if (triggered || !tip || other.gameObject->tag != playerTag || !lessons || !HasControl()) return;
    triggered = true;
    lessons->TryShowTip(tip.get());
}

COMPONENT(TutorialTriggerZone)
void TutorialTriggerZone::Describe(Fields& f) { FIELDS(tip, playerTag); }
ASSET(TutorialTipSO)
void TutorialTipSO::Describe(Fields& f) { FIELDS(tipId, localizationKey, gesturePrefab, pauseGame, dimAlpha, dismissAction, unlocksAbility, tipSound); }
