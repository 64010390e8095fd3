// The tuning of the wall that follows the player.
#pragma once
#include "engine/scene/assets.h"

class CollapseConfigSO : public Asset {
public:
    float chaseSpeed = 7;                                 // world units per second: it is never slower
    float worldPace = 0;                                  // and never slower than this share of the speed that the world has by itself
    float startingGap = 15, maxGap = 25;                  // how far behind the player; maxGap 0 or below: no cap
    float startDelay = 3;                                 // seconds before it moves
    float hitSlowMultiplier = 0.3f, hitSlowDuration = 1;  // the world slows down after a hit, so that the wall gains
    float fallSlowMultiplier = 0.15f, fallSlowDuration = 2;
    float warningGap = 8, criticalGap = 3, deathGap = 0;
    Ref<Template> visualPrefab;                           // carries a CollapseVisualController; without it a plain line is drawn
    void Describe(Fields& f);
};
