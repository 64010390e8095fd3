#include "game/hazards/InstantDeathObstacle.h"
#include "game/core/IPlayerController.h"

void InstantDeathObstacle::OnPlayerHit(GameObject* player) { if (auto* p = ControllerOf(player)) p->OnHit("instant_death"); }
COMPONENT(InstantDeathObstacle)
