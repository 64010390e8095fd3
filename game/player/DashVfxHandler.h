// What a dash, a slide and a fast drop show around the character.
#pragma once
#include "engine/base/curve.h"
#include "game/core/SoundEventSO.h"
#include "game/player/IPlayerVfxHandler.h"
#include "game/profile/CharacterVisualsSO.h"

class CanvasGroup;
class PlayerGhostTrail;

// How a dash, a slide and a fast drop look, sound and feel.
class DashVfxConfigSO final : public Asset {
public:
    Ref<Template> dashBurstPrefab, trailLoopPrefab, dashEndPrefab;

    // ---- a skeletal effect: one template, an animation for each move ----
    Ref<Template> dashSpineVfxPrefab;
    Vec3 spineVfxOffset;
    bool attachSpineVfxToPlayer = true;                   // only for a dash and a drop. When off, the effect stays where it began
    std::string dashSpineAnimationName, downDashSpineAnimationName, downDashLandSpineAnimationName;   // an effect without a name isn't shown
    bool spineAnimationLoop = false;

    bool enableGhostTrail = true;
    std::vector<Color> ghostColors{{0, 1, 1, 1}, {0, 1, 1, 0.5f}, {0, 1, 1, 0.25f}, {0, 1, 1, 0.12f}};

    // ---- the character is squashed, and springs back ----
    bool enableScalePunch = true;
    Vec3 punchScale{1.15f, 0.85f, 1};
    float punchDuration = 0.15f;                          // seconds until it is squashed, and as many back
    Curve punchCurve = Curve::EaseInOut(), returnCurve = Curve::EaseInOut();

    bool enableSpeedLines = false;
    Ref<Template> speedLinesPrefab;                       // its root carries a CanvasGroup, which fades
    float speedLinesAlpha = 0.8f;

    bool enableTimeDilation = false;
    float timeDilationScale = 0.85f, timeDilationDuration = 0.1f;   // seconds of real time

    bool enableCameraShake = true;
    float shakeIntensity = 0.15f, shakeDuration = 0.15f;

    Ref<SoundEventSO> dashStartSound, dashEndSound;

    // ---- the fast drop, and its landing ----
    Ref<Template> downDashPrefab;
    Vec3 downDashLandOffset;
    float landShakeIntensity = 0.25f, landShakeDuration = 0.2f;
    bool attachDownDashLandVfxToPlayer = false;           // when off, the effect stays on the ground

    Ref<Template> slidePrefab;
    float slideMinInterval = 0.08f;                       // the least time between two slides, and between two drops
    void Describe(Fields& f);
};

class DashVfxHandler final : public IPlayerVfxHandler {
public:
    DashVfxHandler(const DashVfxConfigSO* config, PlayerGhostTrail* ghostTrail);
    void Initialize(const PlayerVfxContext& context) override;
    void Cleanup() override;

private:
    // ---- handlers of the player's events ----
    void OnDashStart();
    void OnDashUpdate(float progress);
    void OnDashEnd();
    void OnSlide();
    void OnEndSlide();
    void OnDownDash();
    void OnDownDashLanded(Collider* ground);
    void OnLand();

    void Punch();
    void StartSlowMotion();
    void EndSlowMotion();
    Routine SlowMotion(float realSeconds);
    void PlaySpineVfx(const std::string& animation);      // plays it around the player
    void PlaySpineVfx(const std::string& animation, GameObject* parent, Vec3 worldPosition);
    Routine EndSpineVfx();
    void TakeDownSpineVfx();

    Ref<const DashVfxConfigSO> _config;
    Ref<PlayerGhostTrail> _ghostTrail;
    Ref<const DashVfxOverrideSO> _characterOverride;
    PlayerVfxContext _context;

    Ref<GameObject> _trailLoop, _speedLines, _spineVfx, _slideSparks;
    Ref<CanvasGroup> _speedLinesGroup;
    Ref<GameObject> _scaleTarget;
    Vec3 _originalScale{1, 1, 1};
    RoutineHandle _punchRoutine, _slowMotionRoutine, _spineRoutine;
    bool _isDashing = false, _ghostTrailWasActive = false;
    bool _dropShown = false;                              // true if the drop was shown since the last landing
    double _lastSlideTime = -999, _lastDropTime = -999;
};
