// The player's character. The world scrolls past it, so it only jumps, falls, slides and briefly dashes ahead. Its parts
// decide how it moves; this class steps them in a fixed order, answers gestures, and tells the rest of the game.
#pragma once
#include "game/core/GameplayEventBus.h"
#include "game/core/ITutorial.h"
#include "game/player/PlayerCollisionHandler.h"
#include "game/player/PlayerDashHandler.h"
#include "game/player/PlayerInputHandler.h"
#include "game/player/PlayerJumpHandler.h"
#include "game/player/PlayerMovementHandler.h"
#include "game/player/PlayerPowerUpHandler.h"
#include "game/player/PlayerSlideHandler.h"

class CharacterData;
class SpriteRenderer;

class PlayerController final : public Component, public IPlayerController {
public:
    PlayerPhysicsConfigSO* PhysicsConfigAsset() const { return physicsConfig.get(); }

    // ---- IPlayerController: see there ----
    GameObject* SceneObject() const override { return gameObject; }
    Vec3 GetBodyCenter() const override;
    PlayerState State() const override { return _context.CurrentState; }
    bool IsGrounded() const override { return _context.IsGrounded; }
    bool IsDashing() const override { return _context.IsDashing; }
    bool IsDownDashing() const override { return _slide.IsDownDashing(); }
    bool IsRunOutActive() const override { return _context.IsRunOutActive; }
    bool IsInvincible() const override { return _collision.IsInvincible(); }
    bool IsShieldEnabled() const override { return _powerUps.IsShieldEnabled(); }
    bool IsMagnetEnabled() const override { return _powerUps.IsMagnetEnabled(); }
    bool IsDoubleJumpEnabled() const override { return _jump.IsDoubleJumpEnabled(); }
    bool IsAutoModeEnabled() const override { return _powerUps.IsAutoModeEnabled(); }
    float GetMagnetYOffset() const override { return _powerUps.GetMagnetYOffset(); }
    float FallSpeed() const override { return _context.FallSpeed; }
    float VelocityY() const override { return _context.VelocityY; }
    float PushSpeed() const override { return _movement.PushSpeed(); }
    Collider* Ground() const override { return _context.LastGroundCollider.get(); }
    float SunkBy() const override { return -_viewYOffset; }

    void OnHit(const std::string& cause) override { _collision.OnHit(cause); }
    void SetInvincible(float duration) override { _collision.SetInvincible(duration); }
    void Protect(float duration) override { _collision.Protect(duration); }
    void RemoveInvincibility() override { _collision.RemoveInvincibility(); }
    void EnableDoubleJump(bool enabled) override { _jump.EnableDoubleJump(enabled); }
    void EnableShield(bool enabled, float duration) override { _powerUps.EnableShield(enabled, duration); }
    void EnableMagnet(bool enabled) override { _powerUps.EnableMagnet(enabled); }
    void EnableAutoMode(bool enabled) override { _powerUps.EnableAutoMode(enabled); }
    void ApplyMagnetSettings(float radius, float force, LayerMask layers, float yOffset) override { _powerUps.ApplyMagnetSettings(radius, force, layers, yOffset); }

    void Throw(Vec2 velocity) override;
    void SetGravityFactor(float factor) override { _context.GravityFactor = factor; }
    void ForceIdle() override;
    void StartRunOut(float targetWorldX, float speed) override;
    void StopRunOut() override { _context.IsRunOutActive = false; }
    bool TryPrepareRunOutGrounding(Vec2 groundProbeOrigin, float groundProbeDistance, float fallbackGroundY) override;

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void FixedUpdate() override;
    void OnDisable() override { _heard.Clear(); }
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    // ---- PlayerController.cpp: creation, the steps and the gestures ----
    void ConnectHandlers();
    void CreateView();
    bool IsSimulated() const;
    bool IsInputBlocked() const;
    bool Hears(TutorialDismissAction move) const;
    void PrepareJump();
    void OnSwipeUp(const SwipeUpEvent&);
    void OnSwipeDown(const SwipeDownEvent&);
    void OnSwipeRight(const SwipeRightEvent&) { Dash(false); }
    void OnSwipeLeft(const SwipeLeftEvent&) { Dash(true); }
    void Dash(bool left);
    void OnLifeLost() { _collision.OnLifeLost(); }
    void OnLivesChanged(const GameplayEventBus::LivesChangedArgs& args);

    // ---- PlayerReactions.cpp: what follows when something has happened, and the picture ----
    void HandleLanding();
    void HandleBecameAirborne();
    void HandleNewGround(Collider* ground);
    void HandleSteepSlopeEnter();
    void HandleSteepSlopeExit() { _slide.EndSteepSlopeSlide(); }
    void HandleStartSlide();
    void HandleEndSlide();
    void HandleDownDashLanded();
    void PerformDownDashShockwave();
    void HandleDashStarted();
    void HandleDashEnded();
    void HandleDashRejected();
    void HandleRunOut();
    void SetColliderShape(bool sliding);
    void UpdateViewByState();
    void UpdateView();
    void EaseLanding();
    void PlacePicture();
    void UpdateGroundedIndicator();

    // ---- authored ----
    Ref<PlayerPhysicsConfigSO> physicsConfig;
    Ref<GameObject> groundCheck;                          // a point at the feet
    Ref<Collider> characterCollider;                      // changes its shape in a slide when it is a capsule
    Ref<GameObject> viewContainer;
    Ref<Template> characterView;                          // its root may carry an ICharacterRuntimeView, or gets the usual one
    Ref<CharacterData> character;                         // it is used unless the level has a character of its own
    Ref<SoundEventSO> jumpSound, doubleJumpSound, slideSound, shieldBreakSound;
    Ref<SpriteRenderer> groundedIndicator;                // for developers
    Color groundedColor{0.2f, 1, 0.2f}, airborneColor{1, 0.2f, 0.2f}, slopeColor{0, 0, 1};

    Subscriptions _heard;
    PlayerStateContext _context;
    PlayerMovementHandler _movement{_context};
    PlayerJumpHandler _jump{_context};
    PlayerSlideHandler _slide{_context};
    PlayerDashHandler _dash{_context};
    PlayerPowerUpHandler _powerUps{_context};
    PlayerCollisionHandler _collision{_context};

    Vec2 _normalColliderSize, _normalColliderOffset;
    CapsuleDirection _normalColliderDirection = CapsuleDirection::Vertical;
    float _runOutTargetX = 0, _runOutSpeed = 0;
    float _currentTiltAngle = 0;                          // degrees
    float _dashCameraZ = 0;                               // where the last dash has sent the camera
    float _viewYOffset = 0, _viewRestY = 0;               // _viewYOffset: how far the picture is behind the body. _viewRestY: where it belongs
    float _lastY = 0;                                     // the height that was drawn in the frame before
};
