// A sound that goes on where its object is: the nearer the player, the louder. It swells and fades, is silent while the world
// stands still, and ends with its object.
//
//     SoundLoop { sound: drone-hum }
#pragma once
#include "engine/scene/component.h"

class AudioSource;
class SoundEventSO;

class SoundLoop final : public Component {
public:
    Ref<SoundEventSO> sound;
    float volume = 1;                                     // of its own
    float reach = 10;                                     // units from the player, from where on it is heard
    bool playing = true;

    void Awake() override;
    void Update() override;
    void OnDisable() override { _loudness = 0; }
    void Describe(Fields& f);
private:
    float Nearness() const;
    Ref<AudioSource> _source;
    float _loudness = 0;                                  // 0 to 1
};
