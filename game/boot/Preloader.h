// Brings the game from nothing to its first screen.
#pragma once
#include "engine/scene/component.h"

class Preloader final : public Component {
public:
    void Start() override;
};
