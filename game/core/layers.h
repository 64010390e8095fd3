#pragma once
#include "engine/scene/object.h"

inline const LayerMask& DangerousLayers() {               // the layers of what hurts the player
    static const LayerMask layers{"Obstacle", "Obstacles", "Enemy"};   // Objects use Obstacle; nothing is on Obstacles yet.
    return layers;
}
