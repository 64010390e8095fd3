// Bobs in the air around the place where it was put.
#pragma once
#include "game/level/ObjectMover.h"

class EnemyHoverBehavior final : public Component, public IHandlesOwnMovement {
public:
    float verticalAmplitude = 0.35f, horizontalAmplitude = 0.15f;   // units
    float verticalFrequency = 1.2f, horizontalFrequency = 0.6f;     // rounds per second
    float randomPhase = 1;                                // 0: all bob in step

    void OnEnable() override { _placed = false; }
    void Update() override;
    void Describe(Fields& f);
private:
    bool _placed = false;
    Vec3 _anchor;                                         // the place is relative to its parent, which scrolls
    float _phaseV = 0, _phaseH = 0;                       // radians
};
