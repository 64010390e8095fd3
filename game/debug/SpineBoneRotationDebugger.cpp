#include "game/debug/SpineBoneRotationDebugger.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"

COMPONENT(SpineBoneRotationDebugger)
void SpineBoneRotationDebugger::Describe(Fields& f) {
    FIELDS(skeletonAnimation, boneName, parentDepth, rotationMode, rotationSpeedDegPerSec, absoluteRotationDeg, useWorldLikeVisualDirection, useUnscaledTime,
           logDiagnostics, logIntervalSeconds);
}

void SpineBoneRotationDebugger::Awake() { if (!skeletonAnimation) skeletonAnimation = GetComponentInChildren<SkeletonPlayer>(); }

void SpineBoneRotationDebugger::OnEnable() {
    _targetBone = nullptr;
    _missingReferenceLogged = _missingBoneLogged = false;
    _nextLogTime = 0;
    if (skeletonAnimation) {
        _heard.Add(skeletonAnimation->OnRebuilt, this, &SpineBoneRotationDebugger::HandleAnimationRebuild);
        _heard.Add(skeletonAnimation->OnPosed, this, &SpineBoneRotationDebugger::HandleUpdateLocal);
    }
    TryInitializeBone();
}

void SpineBoneRotationDebugger::LateUpdate() {
    if (!TryInitializeBone() || !logDiagnostics || logIntervalSeconds <= 0 || Time::unscaledTime < _nextLogTime) return;
    _nextLogTime = Time::unscaledTime + logIntervalSeconds;
    LogStatus();
}

void SpineBoneRotationDebugger::Complain(bool& logged, const std::string& what) const {
    if (!std::exchange(logged, true)) Logger::LogError("[SpineBoneRotationDebugger] '" + gameObject->name + "' " + what, Tags::Debug);
}

bool SpineBoneRotationDebugger::TryInitializeBone() {
    if (_targetBone) return true;
    if (!skeletonAnimation) { Complain(_missingReferenceLogged, "has no SkeletonAnimation assigned."); return false; }
    if (!skeletonAnimation->IsValid()) return false;      // not built yet
    if (Trim(boneName).empty()) { Complain(_missingBoneLogged, "has an empty bone name."); return false; }
    Bone* source = skeletonAnimation->skeleton.FindBone(boneName);
    if (!source) { Complain(_missingBoneLogged, "could not find bone '" + boneName + "'."); return false; }

    Bone* target = source;
    for (int i = 0; i < parentDepth && target->Parent(); i++) target = target->Parent();
    _targetBone = target;
    if (logDiagnostics)
        Note(Tags::Debug, "[SpineBoneRotationDebugger] '{0}' resolved source bone '{1}' and target bone '{2}' (parentDepth={3}, parent={4}, "
             "initialLocalRotation={5:F2}, initialWorldRotation={6:F2}).", gameObject->name, source->Name(), target->Name(), parentDepth,
             target->Parent() ? target->Parent()->Name() : "<none>", target->angle, target->WorldAngle());
    return true;
}

void SpineBoneRotationDebugger::HandleUpdateLocal() {
    if (!TryInitializeBone()) return;
    float side = useWorldLikeVisualDirection && gameObject->WorldScale().x < 0 ? -1.f : 1.f;
    if (rotationMode == RotationMode::Absolute) _targetBone->angle = side * absoluteRotationDeg;
    else _targetBone->angle += side * rotationSpeedDegPerSec * (useUnscaledTime ? Time::unscaledDeltaTime : Time::deltaTime);
}

void SpineBoneRotationDebugger::LogStatus() const {
    const Bone& bone = *_targetBone;
    float seen = bone.WorldAngle(), applied = bone.ToLocalAngle(seen);   // including inverse kinematics
    Vec2 at = bone.WorldPosition();
    Note(Tags::Debug, "[SpineBoneRotationDebugger] '{0}' target='{1}' localRotation={2:F2} appliedRotation={3:F2} worldRotation={4:F2} "
         "worldPos=({5:F2}, {6:F2}).", gameObject->name, bone.Name(), bone.angle, applied, seen, at.x, at.y);
}
