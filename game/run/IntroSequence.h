// The start of a level: the camera comes in from far away while the character appears.
#pragma once
#include "engine/base/curve.h"
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class Camera;
class CameraZoom;
class PlayerVfxController;
class SoundEventSO;

class IntroSettingsSO final : public Asset {
public:
    bool enabled = true;                                  // off: the character appears, and that is all
    float startZ = -25;
    float duration = 1.5f, delay = 0;                     // seconds
    Curve curve = Curve::EaseInOut();
    bool useUnscaledTime = true;
    Ref<SoundEventSO> introSound;                         // when the camera sets off
    bool enablePlayerDissolve = true;
    float dissolveDelay = 0;                              // from the start, the camera's delay included
    float dissolveDuration = -1;                          // 0 or less: as the player's effects have it
    void OnValidate() override;
    void Describe(Fields& f);
};

class IntroSequence final : public Component {
public:
    Ref<IntroSettingsSO> settings;
    Ref<Camera> targetCamera;                             // moved when there is no camera manager
    bool autoFindCamera = true;

    // Runs `onComplete` once: at the end, or at once when there is nothing to play.
    void Play(float endZ, PlayerVfxController* playerVfx, std::function<void()> onComplete);
    void Play(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay, std::function<void()> onComplete);
    void Skip();                                          // to the end at once
    void Stop();                                          // without an end
    bool IsPlaying() const;                               // or waiting to set off
    float CurrentZ() const;

    Event<> OnIntroStarted, OnIntroCompleted, OnIntroSkipped, OnDissolveStarted;

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    bool FindCamera();
    void ApplyZ(float z);
    void HandleStart();
    void Finish(float endZ);
    void TryDissolve();
    void Dissolve(float duration);

    Ref<CameraZoom> _zoom;
    Ref<PlayerVfxController> _playerVfx;
    bool _dissolveTriggered = false, _unscaled = true;
    float _elapsed = 0;
    std::function<void()> _onComplete;
};
