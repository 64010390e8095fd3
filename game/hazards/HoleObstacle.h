// Marks a hole. The run handles the fall itself; this makes the player invincible on the way down.
#pragma once
#include "game/hazards/ObstacleBase.h"

class HoleObstacle final : public ObstacleBase {
protected:
    void OnPlayerHit(GameObject* player) override;
};
