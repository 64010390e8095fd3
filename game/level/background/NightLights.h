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
    Ref<Light> lamp;                                      // the player's own light
    Ref<Template> dangerLight;                            // each danger gets one. It grows with what it has to light up
    Ref<SoundEventSO> sound;                              // it plays when a danger's light comes on

    void LateUpdate() override;
    void Describe(Fields& f);
private:
    struct Danger { float left, right, height, secondsLit; };
    void Notice(float left, float right, float height);   // lights a danger up if its time has come
    void Shine(Light& light, const Danger& danger) const;
    float _reach = 0;                                     // dangers up to this part of the road have their light, also when the run slows down
    float _reachBefore = 0;                               // in the last frame
    std::vector<Danger> _lit;                             // the dangers that are lit in this frame
    std::vector<Ref<Light>> _lights;                      // the lights of the dangers, and spare ones
};
