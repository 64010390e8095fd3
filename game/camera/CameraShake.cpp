#include "game/camera/CameraShake.h"
#include "engine/base/random.h"
#include "engine/base/time.h"

void CameraShakeSettingsSO::Describe(Fields& f) {
    FIELDS(intensityEnvelope, enableRotationalShake, maxRollAngle, axisGain, rollGain, maxCompositeIntensity,
           enableOutputSmoothing, outputSmoothLerpSpeed, useUnscaledTime, randomSeed);
}
ASSET(CameraShakeSettingsSO)

void CameraShakeConfigSO::Describe(Fields& f) { FIELDS(channel, intensity, duration, frequency, damping); }
ASSET(CameraShakeConfigSO)

void CameraShake::Describe(Fields& f) { FIELDS(settings); SHOW(CurrentShakeIntensity); }
COMPONENT(CameraShake)

void CameraShake::Awake() {
    static CameraShakeSettingsSO* usual = Assets::Create<CameraShakeSettingsSO>("default shake");
    if (!settings) settings = usual;
    // A fixed seed makes everything random that follows repeat, not only the shakes.
    Random::Seed(settings->randomSeed ? settings->randomSeed : Random::Range(1, 2147483647));
    _perlinMasterSeed.x = Random::Value() * 1000;
    _perlinMasterSeed.y = Random::Value() * 1000;
    _perlinMasterSeed.z = Random::Value() * 1000;
}

void CameraShake::Shake(ShakeChannel channel, float intensity, float duration, float frequency, float damping) {
    if (!(intensity > 0.0001f) || !(duration > 0)) return;
    Vec3 seed = _perlinMasterSeed;
    seed.x += Random::Value() * 111;
    seed.y += Random::Value() * 222;
    seed.z += Random::Value() * 333;
    _activeShakes.push_back({channel, intensity, duration, duration, std::max(frequency, 0.01f), Clamp01(damping), seed, 0});
    OnShakeStarted(channel);
}

void CameraShake::ReplaceOrStack(ShakeChannel channel, float intensity, float duration, float frequency, float damping, bool replace) {
    if (replace) std::erase_if(_activeShakes, [&](const ActiveShake& s) { return s.channel == channel; });
    Shake(channel, intensity, duration, frequency, damping);
}

void CameraShake::UpdateShakes(float dt) {
    if (!settings) return;
    if (!(dt > 0)) dt = settings->useUnscaledTime ? Time::unscaledDeltaTime : Time::deltaTime;
    Vec3 offset;
    float roll = 0, peak = 0;
    for (size_t i = _activeShakes.size(); i-- > 0;) {
        if (i >= _activeShakes.size()) continue;          // a listener of a shake's end may have stopped others
        ActiveShake& s = _activeShakes[i];
        s.timeRemaining -= dt;
        if (s.timeRemaining <= 0) {
            ShakeChannel ended = s.channel;
            _activeShakes.erase(_activeShakes.begin() + long(i));
            OnShakeEnded(ended);
            continue;
        }
        float age = 1 - s.timeRemaining / s.totalDuration;
        float envelope = settings->intensityEnvelope.Empty() ? 1 - age : Clamp01(settings->intensityEnvelope.Evaluate(age));
        float amplitude = std::pow(1 - s.damping, 10 * age) * s.baseIntensity * envelope;
        peak = std::max(peak, amplitude);
        s.phase += dt * s.frequency;
        Vec3 noise = Vec3{Noise(s.seed.x, s.phase), Noise(s.seed.y, s.phase), Noise(s.seed.z, s.phase)} * 2 - Vec3{1, 1, 1};
        offset += noise * amplitude * settings->axisGain;
        if (settings->enableRotationalShake) roll += amplitude * noise.x * settings->maxRollAngle * settings->rollGain;
    }
    float length = Length(offset), limit = settings->maxCompositeIntensity;
    if (limit > 0 && length > limit) offset = offset * (limit / length);

    float part = settings->enableOutputSmoothing ? Clamp01(1 - std::exp(-settings->outputSmoothLerpSpeed * dt)) : 1;
    ShakeOffset = Lerp(ShakeOffset, offset, part);
    ShakeRoll = Lerp(ShakeRoll, roll, part);
    CurrentShakeIntensity = peak;
}

void CameraShake::StopShake(ShakeChannel channel) {
    bool any = false;
    for (size_t i = _activeShakes.size(); i-- > 0;) {
        if (i >= _activeShakes.size() || _activeShakes[i].channel != channel) continue;
        _activeShakes.erase(_activeShakes.begin() + long(i));
        any = true;
        OnShakeEnded(channel);
    }
    if (any && _activeShakes.empty()) ClearOutputs();
}

void CameraShake::StopAllShakes() {
    if (_activeShakes.empty()) return;
    auto stopped = std::move(_activeShakes);
    _activeShakes.clear();
    ClearOutputs();
    for (const ActiveShake& s : stopped) OnShakeEnded(s.channel);
}

bool CameraShake::IsChannelActive(ShakeChannel channel) const {
    return std::any_of(_activeShakes.begin(), _activeShakes.end(), [&](const ActiveShake& s) { return s.channel == channel; });
}

void CameraShake::ClearOutputs() {
    ShakeOffset = {};
    ShakeRoll = CurrentShakeIntensity = 0;
}
