// Hurts whoever touches it: blocks, spikes, barriers.
#pragma once
#include "game/hazards/ObstacleBase.h"

class InstantDeathObstacle final : public ObstacleBase {
protected:
    void OnPlayerHit(GameObject* player) override;
};
