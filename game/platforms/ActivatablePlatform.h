// A platform that is hidden and not solid until the player touches its switch.
#pragma once
#include "game/platforms/MovingPlatform.h"
#include <vector>

class Renderer;
class SoundEventSO;
class Template;

class ActivatablePlatform final : public MovingPlatformBase {
public:
    std::vector<Ref<Renderer>> renderers;                 // none: all on it and below
    std::vector<Ref<Collider>> colliders;
    bool isActive = false;

    void SetActiveState(bool active);                     // visible and solid, or neither
    void Activate();
    void Initialize() override;
    void Describe(Fields& f);
};

class PlatformActivator final : public Component {
public:
    Ref<ActivatablePlatform> platformToActivate;
    Ref<SoundEventSO> sound;
    Ref<Template> effect;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
};
