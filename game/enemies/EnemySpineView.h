// Shows an enemy by its skeleton, which is drawn facing left: a looping base animation, and actions on a track above it.
#pragma once
#include "engine/scene/assets.h"
#include "game/enemies/EnemyFacingState.h"
#include "game/enemies/IEnemyVisualView.h"
#include "game/player/SpineAnimator.h"

class EnemyAnimationConfigSO final : public Asset {
public:
    std::string idleAnimation = "idle", moveAnimation = "run", shootAnimation = "shoot", hitAnimation = "hit", deathAnimation = "death";
    bool IsValid() const;                                 // true if no name is missing
    void OnValidate() override;
    void Describe(Fields& f);
};

class IEnemyAnimationConfigurable {
public:
    virtual ~IEnemyAnimationConfigurable() = default;
    virtual void SetAnimationConfig(EnemyAnimationConfigSO* config) = 0;
};

class EnemySpineView final : public Component, public IEnemyVisualView, public IEnemyAnimationConfigurable {
public:
    void SetMoving(bool moving) override;
    void PlayShoot() override { if (animationConfig) PlayAction(animationConfig->shootAnimation); }
    void PlayHit() override { if (animationConfig) PlayAction(animationConfig->hitAnimation); }
    void PlayDeath() override { if (animationConfig) PlayAction(animationConfig->deathAnimation); }
    void SetAnimationConfig(EnemyAnimationConfigSO* config) override;

    Ref<GameObject> skeletonContainer;                    // parent of the skeleton; mirrored to face right
    Ref<SkeletonData> skeletonData;                       // without data, the skeleton keeps its own
    Ref<EnemyAnimationConfigSO> animationConfig;
    int baseTrack = 0, actionTrack = 1;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { _heard.Clear(); }
    void Start() override;
    void Describe(Fields& f);
private:
    bool Initialize();
    bool Refuse(const std::string& why);
    void ListenToFacing();
    void ApplyFacing(bool facingRight);
    void PlayBase(const std::string& animation);
    void PlayAction(const std::string& animation);
    bool Knows(const std::string& animation) const;

    SpineAnimator _spine;                                 // it has no skeleton before Initialize
    std::string _currentBaseAnimation;
    Ref<EnemyFacingState> _facing;
    Subscriptions _heard;
};
