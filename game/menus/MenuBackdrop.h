// What every menu stands in: the city of the chosen level, seen by a camera that sways a little, which gives it depth.
#pragma once
#include "engine/scene/component.h"
#include "engine/base/math.h"

class LevelConfigSO;

class MenuBackdrop final : public Component {
public:
    Ref<LevelConfigSO> level;                             // where the content knows no levels
    Vec3 cameraPlace;                                     // the same view as in a run, when its camera is at rest
    Vec2 sway;                                            // units to each side of that
    float swayTime = 12;                                  // seconds there and back

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    const LevelConfigSO* ChosenLevel() const;
};
