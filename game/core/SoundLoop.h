// A looping sound at its object's place: the nearer the player, the louder. It fades in and out, is silent while the world stands
// still, and ends with its object.
//
//     SoundLoop { sound: drone-hum }
#pragma once
#include "engine/scene/component.h"

class AudioSource;
class SoundEventSO;

class SoundLoop final : public Component {
public:
    Ref<SoundEventSO> sound;
    float volume = 1;                                     // a factor for the volume of `sound`
    float reach = 10;                                     // units from the player. Farther away, it isn't heard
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
