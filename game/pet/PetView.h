// The pet in the run: at its stage of evolution, running, jumping, and striking when its controller says so.
#pragma once
#include "engine/scene/object.h"
#include "game/pet/PetSpineAnimator.h"
#include "game/profile/SkinData.h"

class PetConfigSO;
class PetData;
class PetFollower;
class Sprite;

class PetView final : public Component, public ISkinnableView {
public:
    void Init(PetData* petData, PetFollower* follower = nullptr, const PetConfigSO* config = nullptr);
    bool IsInitialized() const { return _initialized; }
    PetData* Pet() const { return _petData.get(); }
    Sprite* GetEvolutionIcon() const;                     // nullptr without a pet
    bool IsGrounded() const;

    void SetFollower(PetFollower* follower);              // the view shows the follower's jumps and landings
    void SetConfig(const PetConfigSO* config);
    void SetSkin(const SkinData* skin) override;

    void PlayIdle() { _spineAnimator.PlayIdle(); }
    void PlayRun() { _spineAnimator.PlayRun(); }
    void PlayJump() { _spineAnimator.PlayJumpSequence(); }
    void PlaySpecial() { _spineAnimator.PlaySpecial(); }
    void SetSpecialLock(bool enabled);                    // while it is locked, jumps and landings don't interrupt the special

    void Awake() override;
    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    bool StandsStill() const;
    void FollowJump();
    void HandlePetJump();
    void HandlePetLand();

    Ref<GameObject> spineContainer;                       // none: a child "SpineContainer"

    Subscriptions _heard;                                 // the follower's events
    Ref<PetFollower> _follower;
    Ref<PetData> _petData;
    Ref<SkeletonRenderer> _figure;
    PetSpineAnimator _spineAnimator;
    FigureInWorld _inWorld;
    Ref<GameObject> _vfxInstance;
    bool _initialized = false, _specialLock = false, _playerIdleTracked = false;
    bool _isJumping = false, _isInJumpUpPhase = false;
    float _lastY = 0;
    double _jumpUpPhaseLockUntil = 0;                     // game time
};
