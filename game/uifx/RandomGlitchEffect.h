// Disturbs a graphic for a moment every few seconds, in real time.
#pragma once
#include "engine/ui/graphic.h"

class RandomGlitchEffect final : public Component {
public:
    Ref<Material> glitchMaterial;                         // has the value `_GlitchOn`. None: the graphic's own material
    Ref<Graphic> targetGraphic;                           // none: the one beside it
    float minInterval = 2, maxInterval = 5;               // seconds between two disturbances
    float glitchDuration = 0.3f;

    void OnEnable() override;
    void OnDisable() override { StopAllRoutines(); Disturb(false); }
    void Describe(Fields& f);
private:
    Routine GlitchNowAndThen();
    void Disturb(bool on);
};
