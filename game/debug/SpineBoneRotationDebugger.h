// Turns one bone of a skeleton by hand, to see what is attached to it, and logs its position.
#pragma once
#include "engine/base/event.h"
#include "engine/skeleton/player.h"

// Continuous: keeps turning. If an animation sets the bone in every frame, it only moves a little away from there.
ENUM(RotationMode, Continuous, Absolute)

class SpineBoneRotationDebugger final : public Component {
public:
    Ref<SkeletonPlayer> skeletonAnimation;                // without one, it is the first one found on this object or below
    std::string boneName = "gun";
    int parentDepth = 0;                                  // turns the bone that is so many levels above the named one
    RotationMode rotationMode = RotationMode::Continuous;
    float rotationSpeedDegPerSec = 180;                   // only for the mode Continuous
    float absoluteRotationDeg = 0;                        // only for the mode Absolute. It is relative to the bone's parent
    bool useWorldLikeVisualDirection = true;              // on a mirrored object, turns the other way round, so that it looks the same
    bool useUnscaledTime = true;                          // goes on while the game is paused
    bool logDiagnostics = true;
    float logIntervalSeconds = 1;                         // real time. With 0, only the bone that was found is logged

    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);

private:
    bool TryInitializeBone();                             // returns whether there is a bone to turn
    void HandleAnimationRebuild() { TryInitializeBone(); }   // the previous bone no longer exists
    void HandleUpdateLocal();
    void LogStatus() const;
    void Complain(bool& logged, const std::string& what) const;

    Ref<Bone> _targetBone;
    bool _missingReferenceLogged = false, _missingBoneLogged = false;   // each is logged once after the component was enabled
    double _nextLogTime = 0;
    Subscriptions _heard;
};
