// Marks a hole. The fall itself is the run's business; this keeps the player from being hit on the way down.
#pragma once
#include "game/hazards/ObstacleBase.h"

class HoleObstacle final : public ObstacleBase {
protected:
    void OnPlayerHit(GameObject* player) override;
};
