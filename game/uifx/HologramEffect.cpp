#include "game/uifx/HologramEffect.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"

static constexpr float UsualGlitch = 0.1f;                // the level to which the glitch returns after each disturbance

void HologramEffect::OnEnable() {
    static Shader* shader = Shader::Find("UI/Spine/Hologram");
    if (!shader) return Logger::LogError("[HologramEffect] Shader 'UI/Spine/Hologram' not found!");
    static Material* look = Material::Create(shader);
    _graphic = GetComponent<Graphic>();
    if (!_graphic) return;
    _graphic->material = look;
    _targetIntensity = intensity;
    _currentIntensity = animateOnEnable ? 0 : intensity;
    Show();
}

void HologramEffect::OnDisable() {
    if (_graphic) _graphic->material = nullptr;
    _graphic = nullptr;
}

void HologramEffect::Show() {
    if (!_graphic) return;
    ShaderValues& values = _graphic->block;
    values.SetColor("_HologramColor", hologramColor);
    const struct { ValueName name; float value; } numbers[] = {
        {"_HologramIntensity", _currentIntensity}, {"_HologramBlend", colorBlend}, {"_ScanlineSpeed", scanlineSpeed}, {"_ScanlineCount", scanlineCount},
        {"_ScanlineIntensity", scanlineIntensity}, {"_FlickerSpeed", flickerSpeed}, {"_FlickerIntensity", flickerIntensity}, {"_EdgeGlow", edgeGlow},
        {"_EdgeThreshold", edgeThreshold}, {"_GlitchIntensity", glitchIntensity}, {"_GlitchSpeed", glitchSpeed}};
    for (auto& number : numbers) values.SetFloat(number.name, number.value);
}

void HologramEffect::Update() {
    if (Approximately(_currentIntensity, _targetIntensity)) return;
    _currentIntensity = SmoothDamp(_currentIntensity, _targetIntensity, _fadeVelocity, fadeInDuration / 2, Infinity, Time::deltaTime);
    Show();
}

void HologramEffect::SetColor(Color color) {
    hologramColor = color;
    Show();
}

void HologramEffect::SetIntensity(float value, bool animate) {
    intensity = _targetIntensity = value;
    if (!animate) _currentIntensity = value;
    Show();
}

void HologramEffect::FadeIn(float duration) {
    fadeInDuration = duration;
    _currentIntensity = 0;
    _targetIntensity = intensity;
}

void HologramEffect::FadeOut(float duration) {
    fadeInDuration = duration;
    _targetIntensity = 0;
}

void HologramEffect::TriggerGlitch(float duration, float burstIntensity) { if (_graphic) StartRoutine(Glitch(duration, burstIntensity)); }

Routine HologramEffect::Glitch(float duration, float burst) {
    auto settle = [=, this](float part) {
        glitchIntensity = Lerp(burst, UsualGlitch, Clamp01(part));
        Show();
    };
    co_await TweenSteps(duration, settle, false);
    settle(1);
}

COMPONENT(HologramEffect)
void HologramEffect::Describe(Fields& f) {
    FIELDS(hologramColor, intensity, colorBlend, scanlineSpeed, scanlineCount, scanlineIntensity, flickerSpeed, flickerIntensity, edgeGlow, edgeThreshold,
           glitchIntensity, glitchSpeed, animateOnEnable, fadeInDuration);
}
