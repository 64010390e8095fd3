// The egg that opens on the road: it shakes, breaks, and sets its pet free, who says its name.
#pragma once
#include "engine/scene/object.h"

class EggDefinitionSO;
class EggVisualsSO;
class PetView;
class SkeletonRenderer;
class SoundEventSO;
class WorldText;

class HatchingEgg final : public Component {
public:
    void Hatch(const EggDefinitionSO& egg, PetView& pet); // the pet is hidden until then
    void Describe(Fields& f);
private:
    Routine Open(Ref<EggVisualsSO> look, Ref<PetView> pet);

    Ref<SkeletonRenderer> figure;
    Ref<WorldText> petName;
    Ref<Template> hatchEffect;
    Ref<SoundEventSO> hatchSound;
    float shakeDuration = 1.6f, nameDuration = 1.8f;      // seconds
};
