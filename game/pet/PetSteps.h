// The pet stirs up dust where it leaves the ground and comes down again, and cheers when the player jumps.
#pragma once
#include "engine/scene/object.h"

class PetGroundDetector;

class PetSteps final : public Component {
public:
    Ref<Template> jumpEffect, landEffect;                 // both appear at the pet's feet
    Ref<Template> cheerEffect;                            // it appears on the pet
    float feet = 0.8f;                                    // the feet are this many units below the pet's place

    void Awake() override;
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    Ref<PetGroundDetector> _ground;
};
