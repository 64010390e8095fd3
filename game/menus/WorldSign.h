// A sign in the street below the menu's roof. It is lit once the player has finished every level of its world.
#pragma once
#include "engine/scene/component.h"

class SegmentThemeSO;

class WorldSign final : public Component {
public:
    Ref<SegmentThemeSO> world;                            // the theme that the world's levels name
    Ref<GameObject> lit;

    void Awake() override;
    void Describe(Fields& f);
private:
    bool IsFinished() const;
    bool _isLit = false;
};
