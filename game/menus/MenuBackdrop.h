// What every menu stands in: the city of the chosen level, slowly passing by, as if somebody strolled through it.
#pragma once
#include "engine/scene/component.h"
#include "engine/base/math.h"

class LevelConfigSO;

class MenuBackdrop final : public Component {
public:
    Ref<LevelConfigSO> level;                             // where the content knows no levels
    float speed = 1;                                      // units per second
    Vec3 cameraPlace;                                     // the same view as in a run, when its camera is at rest

    void Awake() override;
    void Describe(Fields& f);
private:
    const LevelConfigSO* ChosenLevel() const;
};
