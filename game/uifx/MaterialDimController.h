// Greys out and darkens all images of a card at once, with a smooth change, if their material has the properties below.
#pragma once
#include "engine/ui/graphic.h"

class MaterialDimController final : public Component {
public:
    void Initialize();                                    // looks for the images again
    bool IsInitialized() const { return !_targets.empty(); }
    void SetTarget(float saturation, float value, float emission) { _target = {saturation, value, emission}; }
    void SetImmediate(float saturation, float value, float emission);
    void Tick();                                          // called by its owner once a frame
    void ApplyValues();
    void Cleanup();

    void OnDestroy() override { Cleanup(); }
    void Describe(Fields& f);
private:
    std::string saturationProperty = "_Sat", valueProperty = "_Val", emissionProperty = "_Emission";   // the last one may be empty
    float lerpSpeed = 10;                                 // per second
    std::vector<Ref<Graphic>> _targets;
    Vec3 _current, _target;                               // saturation, value, emission
    bool _applied = false;                                // whether the images have the current values
};
