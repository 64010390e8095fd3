// Moves what touches it to another place, and stops it there.
#pragma once
#include "engine/scene/object.h"

class SoundEventSO;

class TeleportPad final : public Component {
public:
    Ref<GameObject> explicitDestination, linkedTarget;    // the first that is set is the target, else the pad itself
    std::string targetTag = "Player";                     // without a tag, it moves anything
    Vec2 destinationOffset{0, 0.5f};
    Ref<SoundEventSO> sound;
    Ref<Template> effect;                                 // it appears at both ends

    void Teleport(GameObject* target);
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
};
