// Keeps the pet beside the player and repeats his path: over the same piece of ground it is as high as he was, and it jumps and
// lands where he did.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class IPlayerController;
class SpriteRenderer;

class PetConfigSO final : public Asset {
public:
    Vec3 followOffset{-0.8f, 0, 0};                       // the offset from the player
    LayerMask groundLayerMask;                            // has no effect
    bool autoFlipX = true;                                // flips a sprite to the direction in which it moves
    float defaultMix = 0.08f;                             // seconds of blending between two animations
    void OnValidate() override;
    void Describe(Fields& f);
};

class PetFollower final : public Component {
public:
    Event<> OnPetJump, OnPetLand;

    void SetTarget(GameObject* target);                   // also moves the pet to the target
    void ClearTarget();
    bool HasTarget() const { return bool(_target); }
    void ApplyConfig(const PetConfigSO* config);          // nullptr changes nothing
    void SetOffset(float x, float y) { offsetX = x; offsetY = y; }
    Vec3 FollowOffset() const { return {offsetX, offsetY, 0}; }

    void SetPaused(bool paused) { _paused = paused; }     // other code may move the pet while it is paused
    bool IsPaused() const { return _paused; }
    bool IsGrounded() const;                              // true while the player is on the ground
    bool IsAbovePlayer() const;                           // false once it has come down to him
    void SnapToTarget();                                  // puts the pet beside the player at once
    void SnapToPosition(Vec3 place);
    void Jump() { OnPetJump(); }

    void Awake() override;
    void Start() override;
    void LateUpdate() override;
    void OnDestroy() override { _heard.Clear(); }
    void Describe(Fields& f);

private:
    struct Step { double way; float y; };                 // the player's height after so many units of road, without what carried him
    double PlaceOnPath() const { return _way - std::abs(offsetX); }
    void RideOnGround();
    void Record();
    float PathHeight() const;
    void Flip();
    void HandleJump() { StartRoutine(Relay(&PetFollower::OnPetJump)); }
    void HandleLand() { StartRoutine(Relay(&PetFollower::OnPetLand)); }
    Routine Relay(Event<> PetFollower::*event);

    float offsetX = -0.8f, offsetY = 0;
    bool autoFlipX = true;

    Subscriptions _heard;                                 // the player's events
    Ref<GameObject> _target;
    Ref<IPlayerController> _playerController;
    Ref<SpriteRenderer> _spriteRenderer;
    Vec3 _lastPosition;
    float _playerX = 0;                                   // on the screen
    double _way = 0;                                      // units of road that the player has covered
    std::vector<Step> _path;                              // from the pet's place up to the player
    float _height = 0;                                    // the pet's own, counted like that of a step
    Ref<Collider> _ground;                                // below the player
    double _leftGroundAt = 0;                             // where on his way he last stood on it
    float _groundHeight = 0, _carried = 0;                // _carried: how far moving ground has lifted the player since the run began
    bool _paused = false;
};
