// The lights of a road in the dark: one goes with the player, and every danger has one, which comes on shortly before he is there.
// The darkness itself is a global light below zero.
#pragma once
#include "engine/scene/component.h"

class Light;
class SoundEventSO;
class Template;

class NightLights final : public Component {
public:
    float warning = 1;                                    // seconds between a danger's light and the player's arrival
    Ref<Light> lamp;                                      // the player's
    Ref<Template> dangerLight;                            // for each danger; it grows with what it has to light up
    Ref<SoundEventSO> sound;                              // when one of them comes on

    void LateUpdate() override;
    void Describe(Fields& f);
private:
    struct Danger { float left, right, height, secondsLit; };
    void Notice(float left, float right, float height);   // lights it up if its time has come
    void Shine(Light& light, const Danger& danger) const;
    float _reach = 0;                                     // of the road: dangers up to there have their light, also when the run slows down
    std::vector<Danger> _lit;                             // in this frame
    std::vector<Ref<Light>> _lights;                      // theirs, and spare ones
};
