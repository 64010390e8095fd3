// What lies behind the levels: sparks in the colour of the selected one, and the ground, which moves along with them.
#pragma once
#include "engine/scene/component.h"

class LevelPanelManager;
class ParticleSystem;
class RawImage;

class LevelBackgroundFX final : public Component {
public:
    void SetColorImmediate(Color color);
    void SetTargetColor(Color color) { _targetColor = color; }   // the particles fade to this colour

    void Update() override;
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    Ref<ParticleSystem> backgroundParticles;
    bool tintParticles = true;
    float tintLerpSpeed = 5;                              // per second
    Ref<LevelPanelManager> levels;
    Ref<RawImage> ground;
    float groundSpeed = 0.5f;                             // a factor for the speed of the levels, which makes the ground look farther away
    Color _targetColor;
};
