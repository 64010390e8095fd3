// Greys out and darkens all pictures of a card at once, and eases them to another look: those whose material can be graded.
#pragma once
#include "engine/ui/graphic.h"

class MaterialDimController final : public Component {
public:
    void Initialize();                                    // looks for the pictures anew
    bool IsInitialized() const { return !_targets.empty(); }
    void SetTarget(float saturation, float value, float emission) { _target = {saturation, value, emission}; }
    void SetImmediate(float saturation, float value, float emission);
    void Tick();                                          // by its owner, once a frame
    void ApplyValues();
    void Cleanup();

    void OnDestroy() override { Cleanup(); }
    void Describe(Fields& f);
private:
    std::string saturationProperty = "_Sat", valueProperty = "_Val", emissionProperty = "_Emission";   // the last one may be empty
    float lerpSpeed = 10;                                 // per second
    std::vector<Ref<Graphic>> _targets;
    Vec3 _current, _target;                               // saturation, value, emission
};
