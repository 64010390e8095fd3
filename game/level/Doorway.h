// Plays an effect and a sound when the player runs through it.
#pragma once
#include "engine/scene/component.h"

class SoundEventSO;
class Template;

class Doorway final : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    Ref<Template> effect;
    Ref<SoundEventSO> sound;
    bool onlyUnhurt = false;                              // when on, nothing happens if he has just been hit or has fallen
};
