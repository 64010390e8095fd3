// Shakes the run's camera: overlapping shakes add up, each moved by its own noise and dying away.
#pragma once
#include "engine/base/curve.h"
#include "engine/base/event.h"
#include "engine/scene/assets.h"

ENUM(ShakeChannel, General, Hit, Explosion, UI)           // groups shakes, so that they can be stopped together

constexpr float UsualShakeFrequency = 25;

// Shakes the run's camera, if there is one: by up to half the intensity in units, as long as the duration in seconds.
void ShakeCamera(ShakeChannel channel, float intensity, float duration, float frequency = UsualShakeFrequency);

class CameraShakeSettingsSO : public Asset {
public:
    Curve intensityEnvelope = Curve::EaseInOut(0, 1, 1, 0);   // the intensity over the age of a shake, both 0 to 1
    bool enableRotationalShake = false;
    float maxRollAngle = 3;
    Vec3 axisGain{1, 1, 0.2f};
    float rollGain = 0.25f;
    float maxCompositeIntensity = 999;                    // the longest offset of all shakes together. 0 means that there is no limit
    bool enableOutputSmoothing = false;
    float outputSmoothLerpSpeed = 12;
    bool useUnscaledTime = true;
    int randomSeed = 0;                                   // 0: another one each time
    void Describe(Fields& f);
};

// One named shake.
class CameraShakeConfigSO : public Asset {
public:
    ShakeChannel channel = ShakeChannel::General;
    float intensity = 0.4f, duration = 0.15f, frequency = 22, damping = 0.85f;
    bool IsValid() const { return intensity > 0.0001f && duration > 0; }
    void Describe(Fields& f);
};

class CameraShake : public Component {
public:
    Ref<CameraShakeSettingsSO> settings;                  // none: the defaults

    void Shake(ShakeChannel channel, float intensity, float duration, float frequency, float damping);
    void ReplaceOrStack(ShakeChannel channel, float intensity, float duration, float frequency, float damping, bool replace);
    void StopShake(ShakeChannel channel);
    void StopAllShakes();
    bool HasActiveShakes() const { return !_activeShakes.empty(); }
    bool IsChannelActive(ShakeChannel channel) const;
    Event<ShakeChannel> OnShakeStarted, OnShakeEnded;

    void UpdateShakes(float deltaTime);                   // the camera manager calls this once per frame
    Vec3 ShakeOffset;
    float ShakeRoll = 0;                                  // degrees
    float CurrentShakeIntensity = 0;                      // the intensity of the strongest shake

    void Awake() override;
    void Describe(Fields& f);
private:
    struct ActiveShake {
        ShakeChannel channel;
        float baseIntensity, timeRemaining, totalDuration, frequency, damping;
        Vec3 seed;                                        // the shake's row of the noise, for each axis
        float phase;                                      // how far the shake has gone along its row of the noise
    };
    void ClearOutputs();
    std::vector<ActiveShake> _activeShakes;
    Vec3 _perlinMasterSeed;
};
