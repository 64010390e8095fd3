// The menu scene's entry: opens the main menu.
#pragma once
#include "engine/scene/component.h"

class MainMenuInitializer final : public Component {
public:
    void Awake() override;
};
