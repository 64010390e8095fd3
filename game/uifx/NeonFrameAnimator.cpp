// Makes the glow of a neon frame pulse. The lights that run around it are animated by the shader.
#include "engine/base/time.h"
#include "engine/draw/material.h"
#include "engine/ui/graphic.h"
#include "game/core/Swing.h"

class NeonFrameAnimator final : public Component {
public:
    Ref<Material> neonMaterial;                           // none: the graphic's own
    bool instantiateMaterial = true;                      // false: everything that has the material pulses
    Ref<Graphic> targetGraphic;                           // none: the one beside it
    bool overrideGlowPulse = false;
    float baseGlow = 1.5f, extraGlowAmplitude = 0.2f, extraGlowSpeed = 2.5f;   // radians a second

    void OnEnable() override {
        if (!targetGraphic) targetGraphic = GetComponent<Graphic>();
        if (targetGraphic && neonMaterial) targetGraphic->material = neonMaterial;
    }
    void Update() override {
        if (!overrideGlowPulse || !targetGraphic || !targetGraphic->material) return;
        ShaderValues& values = instantiateMaterial ? targetGraphic->block : targetGraphic->material->values;
        values.SetFloat("_GlowStrength", baseGlow + extraGlowAmplitude * Swing(Time::realtime * extraGlowSpeed));
    }
    void Describe(Fields& f) { FIELDS(neonMaterial, instantiateMaterial, targetGraphic, overrideGlowPulse, baseGlow, extraGlowAmplitude, extraGlowSpeed); }
};
COMPONENT(NeonFrameAnimator)
