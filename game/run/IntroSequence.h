// The start of a level: the camera comes in from far away while the character appears.
#pragma once
#include "engine/scene/assets.h"
#include "game/run/CameraSequence.h"

class PlayerVfxController;
class SoundEventSO;

class IntroSettingsSO final : public Asset {
public:
    bool enabled = true;                                  // when off, the character appears without a camera movement
    float startZ = -25;
    float duration = 1.5f, delay = 0;                     // seconds
    Curve curve = Curve::EaseInOut();
    bool useUnscaledTime = true;
    Ref<SoundEventSO> introSound;                         // it plays when the camera starts to move
    bool enablePlayerDissolve = true;
    float dissolveDelay = 0;                              // counts from the start, includes the camera's delay, and ends with the intro at the latest
    float dissolveDuration = -1;                          // 0 or less: the default of the player's effects
    void OnValidate() override;
    void Describe(Fields& f);
};

class IntroSequence final : public CameraSequence {
public:
    Ref<IntroSettingsSO> settings;

    // Runs `onComplete` once: at the end, or at once when there is nothing to play.
    void Play(float endZ, PlayerVfxController* playerVfx, std::function<void()> onComplete);
    void Play(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay, std::function<void()> onComplete);
    void Skip();                                          // jumps to the end at once
    void Stop();                                          // does not call `onComplete`

    Event<> OnIntroStarted, OnIntroCompleted, OnIntroSkipped, OnDissolveStarted;

    void Describe(Fields& f);
private:
    void OnSetOff() override;
    void OnStep() override { TryDissolve(); }
    void OnArrived() override;
    void TryDissolve();
    void Dissolve(float duration);

    Ref<PlayerVfxController> _playerVfx;
    bool _dissolveTriggered = false;
};
