#include "game/hazards/HoleObstacle.h"
#include "game/player/IPlayerController.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"

constexpr static float DefaultInvincibility = 3;          // seconds, without a run configuration

void HoleObstacle::OnPlayerHit(GameObject* player) {
    auto* run = GameplayManager::Instance.get();
    if (auto* p = ControllerOf(player)) p->SetInvincible(run && run->config ? run->config->reviveInvincibilityDuration : DefaultInvincibility);
}
COMPONENT(HoleObstacle)
