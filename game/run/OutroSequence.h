// The way to a level's gate: the camera draws back, time may freeze or slow down, the city goes dark, signs rain from the sky.
#pragma once
#include "engine/scene/assets.h"
#include "game/run/CameraSequence.h"

class IPlayerController;
class Image;
class SoundEventSO;

class OutroSettingsSO final : public Asset {
public:
    bool enabled = true;
    float endZ = -25;                                     // the z at which the camera stops
    float duration = 1.5f, delay = 0;                     // seconds, as all times here; everything waits for the delay
    Curve curve = Curve::EaseInOut();
    bool useUnscaledTime = true;
    Ref<SoundEventSO> outroSound;

    bool enableHitStop = false;                           // when on, all stands still for a moment
    float hitStopDuration = 0.08f;
    bool enableSlowMotion = false;                        // it lasts until the run resets the time scale
    float slowMotionScale = 0.3f, slowMotionTransitionDuration = 0.3f;
    bool enableCameraShake = false;
    float shakeIntensity = 0.5f, shakeDuration = 0.3f;
    bool enableBackgroundDim = false;
    float backgroundDimTarget = 0.4f, backgroundDimFade = 0.35f;
    Ref<Template> matrixRainPrefab;
    float matrixRainDuration = 3;                         // with 0, the rain stays
    bool blockPlayerInput = false;                        // when on, the character runs by itself
    float inputBlockDuration = 0;                         // with 0, it lasts as long as the camera moves
    bool enableScreenFade = false;                        // the picture fades to a colour, which stays
    Color fadeColor{0, 0, 0, 1};
    float fadeDelay = 0, fadeDuration = 0.5f;

    bool enableCameraZoom = false;                        // when on, the camera also comes closer for a moment
    float zoomInZ = -7, zoomInDuration = 0.4f;            // seen from its usual place, it comes to this z
    float zoomOutDelay = 0, zoomOutDuration = 0.6f;       // with a delay of 0, it stays closer until it has drawn back

    // These have no effect, as the character runs out of the picture.
    bool enablePlayerDissolve = true;
    float dissolveDelay = 0, dissolveDuration = -1;

    void OnValidate() override;
    void Describe(Fields& f);
};

class OutroSequence final : public CameraSequence {
public:
    Ref<OutroSettingsSO> settings;
    Ref<Image> fadeOverlay;

    // Runs `onComplete` once: when the camera has arrived, or at once when there is nothing to play. The effects may last longer.
    void Play(IPlayerController* player, std::function<void()> onComplete = {});
    void Play(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay, std::function<void()> onComplete);
    void Skip();                                          // jumps to the end at once
    void Stop();                                          // undoes all effects, and does not call `onComplete`

    Event<> OnOutroStarted, OnOutroCompleted, OnOutroSkipped, OnFadeStarted, OnSlowMotionStarted, OnMatrixRainStarted, OnBackgroundDimStarted;

    void Awake() override;
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    void OnSetOff() override;
    void OnStep() override { TryFade(); }
    void OnArrived() override { OnOutroCompleted(); }

    Routine BendTime();
    Routine ZoomIn();
    void ZoomOut(float duration);
    void StartRain();
    Routine LeadPlayer();
    void TryFade();
    Routine Fade();
    void ShowFade(float alpha);
    void EndEffects();

    Ref<IPlayerController> _player;
    Ref<GameObject> _matrixRainInstance;
    RoutineHandle _time, _zooming, _leading, _fade;
    bool _timeScaleModified = false, _zoomApplied = false, _inputBlocked = false, _fadeTriggered = false;
};
