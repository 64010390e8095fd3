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

// A tip stops time until the player makes its move, so it waits until he can: nobody in the air jumps, unless that is what he learns.
bool TutorialTriggerZone::CanFollowTip() const {
    IRun* run = IRun::Current();
    IPlayerController* player = run ? run->GetPlayer() : nullptr;
    const bool needsGround = tip->dismissAction == TutorialDismissAction::Jump && tip->unlocksAbility != TutorialAbilityUnlock::DoubleJump;
    if (player && (player->IsAutoModeEnabled() || player->IsRunOutActive() || (needsGround && !player->IsGrounded()))) return false;
    return !run || run->AllowsPlayerInput();
}

void TutorialTriggerZone::OnTriggerStay(Collider& other) {
    auto* lessons = ServiceLocator::Get<ITutorial>();
    if (triggered || !tip || other.gameObject->tag != playerTag || !lessons || !CanFollowTip()) return;
    triggered = true;
    lessons->TryShowTip(tip.get());
}

COMPONENT(TutorialTriggerZone)
void TutorialTriggerZone::Describe(Fields& f) { FIELDS(tip, playerTag); }
ASSET(TutorialTipSO)
void TutorialTipSO::Describe(Fields& f) { FIELDS(tipId, localizationKey, gesturePrefab, pauseGame, dimAlpha, dismissAction, unlocksAbility, tipSound); }
