#include "game/hazards/HoleObstacle.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"

constexpr static float DefaultInvincibility = 3;          // seconds, without a run configuration

void HoleObstacle::OnPlayerHit(GameObject* player) {
    auto* run = IRun::Current();
    if (auto* p = ControllerOf(player)) p->SetInvincible(run && run->ReviveInvincibility ? *run->ReviveInvincibility : DefaultInvincibility);
}
COMPONENT(HoleObstacle)
