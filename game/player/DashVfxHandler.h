// What a dash, a slide and a fast drop show around the character.
#pragma once
#include "game/player/DashVfxConfigSO.h"
#include "game/player/IPlayerVfxHandler.h"
#include "game/profile/CharacterVisualsSO.h"

class CanvasGroup;
class PlayerGhostTrail;

class DashVfxHandler final : public IPlayerVfxHandler {
public:
    DashVfxHandler(const DashVfxConfigSO* config, PlayerGhostTrail* ghostTrail);
    void Initialize(const PlayerVfxContext& context) override;
    void Cleanup() override;

private:
    // ---- told by the player ----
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
    void PlaySpineVfx(const std::string& animation);      // around the player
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
    bool _dropShown = false;                              // since the last landing
    double _lastSlideTime = -999, _lastDropTime = -999;
};
