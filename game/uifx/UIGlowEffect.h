// Light behind something: it pulses, flickers, grows and shrinks, and its colour may change.
#pragma once
#include "engine/ui/graphic.h"

ENUM(GlowColorMode, None, HueShift, PingPong)

class UIGlowEffect final : public Component {
public:
    using ColorMode = GlowColorMode;

    float baseAlpha = 0.45f, breathAmplitude = 0.15f, breathSpeed = 0.8f;   // speeds without another unit are times a second
    bool expansionEnabled = true;
    float expansionAmount = 8, expansionSpeed = 0.65f;    // canvas units to each side
    bool flickerEnabled = true;
    float flickerIntensity = 0.06f, flickerSpeed = 8;
    bool punchEnabled = false;                            // it punches by itself every few seconds, and when code calls for it
    float punchInterval = 4, punchAmount = 16, punchAlphaBoost = 0.2f, punchDuration = 0.35f;
    ColorMode colorMode = ColorMode::None;
    float hueShiftDuration = 6;                           // seconds for a round through all hues
    Color pingPongTarget{0, 1, 1, 1};
    float pingPongSpeed = 0.3f;
    bool unscaledTime = true;

    void TriggerPunch() { _punchProgress = 0; }
    void SetBaseColor(Color color) { _baseColor = color; }
    void SetBaseAlpha(float alpha) { baseAlpha = Clamp01(alpha); }

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    float StepPunch(float dt);                            // how strong it is now, 0 to 1
    Color Hue(float dt);

    Ref<Graphic> _image;
    Color _baseColor;
    Vec2 _baseSizeDelta;
    float _breathPhase = 0, _expansionPhase = 0, _flickerSeed = 0, _huePhase = 0, _pingPongPhase = 0;
    float _punchTimer = 0, _punchProgress = -1;           // below 0: no punch runs
};
