#include "game/uifx/UIGlowEffect.h"
#include "engine/base/curve.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "game/core/Swing.h"
#include "game/uifx/Tint.h"

static constexpr float Round = 2 * Pi;

COMPONENT(UIGlowEffect)
void UIGlowEffect::Describe(Fields& f) {
    FIELDS(baseAlpha, breathAmplitude, breathSpeed, expansionEnabled, expansionAmount, expansionSpeed, flickerEnabled, flickerIntensity, flickerSpeed,
           punchEnabled, punchInterval, punchAmount, punchAlphaBoost, punchDuration, colorMode, hueShiftDuration, pingPongTarget, pingPongSpeed, unscaledTime);
}

void UIGlowEffect::Awake() {
    _image = GetComponent<Graphic>();
    _baseColor = _image->color;
    _baseSizeDelta = _image->Transform()->SizeDelta();
    _flickerSeed = Random::Range(0.f, 100.f);
}

void UIGlowEffect::OnEnable() {
    _breathPhase = _expansionPhase = 0;
    _punchProgress = -1;
    _punchTimer = punchInterval / 2;
}

void UIGlowEffect::OnDisable() {
    _image->color = _baseColor.WithAlpha(baseAlpha);
    _image->Transform()->SetSizeDelta(_baseSizeDelta);
}

void UIGlowEffect::Update() {
    const float dt = unscaledTime ? Time::unscaledDeltaTime : Time::deltaTime;
    _breathPhase += dt * breathSpeed * Round;
    float alpha = baseAlpha + breathAmplitude * std::sin(_breathPhase);
    if (flickerEnabled) alpha += flickerIntensity * 2 * (Noise(_flickerSeed, float(Time::realtime) * flickerSpeed) - 0.5f);

    const float punch = punchEnabled ? StepPunch(dt) : 0;
    _image->color = Hue(dt).WithAlpha(Clamp01(alpha + punch * punchAlphaBoost));

    if (!expansionEnabled && punch <= 0) return;
    _expansionPhase += dt * expansionSpeed * Round;
    float growth = punch * punchAmount + (expansionEnabled ? Swing(_expansionPhase) * expansionAmount : 0);
    _image->Transform()->SetSizeDelta(_baseSizeDelta + Vec2{growth, growth} * 2);
}

float UIGlowEffect::StepPunch(float dt) {
    if (_punchProgress < 0 && (_punchTimer -= dt) <= 0) {
        _punchProgress = 0;
        _punchTimer = punchInterval;
    }
    if (_punchProgress < 0) return 0;
    _punchProgress += dt / std::max(punchDuration, 0.01f);
    if (_punchProgress >= 1) _punchProgress = -1;
    return _punchProgress < 0 ? 0 : std::sin(Pi * _punchProgress);
}

Color UIGlowEffect::Hue(float dt) {
    switch (colorMode) {
        case ColorMode::PingPong:
            _pingPongPhase += dt * pingPongSpeed * Round;
            return Lerp(_baseColor, pingPongTarget, Swing(_pingPongPhase));
        case ColorMode::HueShift:
            _huePhase += dt / std::max(hueShiftDuration, 0.1f);
            if (_huePhase > 1) _huePhase -= 1;
            return WithHue(_baseColor, _huePhase);
        default: return _baseColor;
    }
}
