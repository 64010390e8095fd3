// Blocks, spikes, barriers: any touch is a hit, which costs one life. It does not end the run, whatever the name says.
#pragma once
#include "game/hazards/ObstacleBase.h"

class InstantDeathObstacle final : public ObstacleBase {
protected:
    void OnPlayerHit(GameObject* player) override;
};
