#include "game/enemies/ShootPointPlayerAim.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "engine/skeleton/player.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"

static constexpr float TooNear = 0.01f;                   // units: too close to give a direction

static GameObject* FindPlayer() {
    IRun* run = IRun::Current();
    return run && run->GetPlayer() ? run->GetPlayer()->SceneObject() : nullptr;
}

void ShootPointPlayerAim::Awake() { if (!skeletonAnimation) skeletonAnimation = GetComponentInParent<SkeletonRenderer>(); }

void ShootPointPlayerAim::OnEnable() {
    if (!overrideSpineBoneRotation || !skeletonAnimation) return;
    _heard.Add(skeletonAnimation->OnRebuilt, this, &ShootPointPlayerAim::FindBone);
    _heard.Add(skeletonAnimation->OnPosed, this, &ShootPointPlayerAim::AimBone);
    FindBone();
}

void ShootPointPlayerAim::FindBone() {
    _spineAimBone = skeletonAnimation->skeleton.FindBone(spineAimBoneName);
    if (_spineAimBone) _boneAngle = _spineAimBone->angle;
    else if (skeletonAnimation->IsValid())
        Logger::LogError("[ShootPointPlayerAim] '" + gameObject->name + "' finds no bone '" + spineAimBoneName + "'.", Tags::Debug);
}

float ShootPointPlayerAim::Turned(float from, float to) const {
    float way = std::remainder(to - from, 360.f), most = turnSpeedDegPerSec * Time::deltaTime;
    return smooth ? from + Clamp(way, -most, most) : to;
}

void ShootPointPlayerAim::LateUpdate() {
    GameObject* player = FindPlayer();
    if (!player) return;
    if (positionSource) gameObject->SetPosition(positionSource->Position());
    Vec2 way = (player->Position() - gameObject->Position()).xy();
    if (Length(way) < TooNear) return;
    float angle = Turned(gameObject->Rotation().AngleZ(), Clamp(AngleOf(way), minAngleDeg, maxAngleDeg));
    if (Dot(DirectionAt(angle), way) < 0) angle += 180;
    gameObject->SetRotation(Quat::Angle(angle));
}

void ShootPointPlayerAim::AimBone() {
    GameObject* player = FindPlayer();
    if (!player || !_spineAimBone) return;
    Vec2 way = skeletonAnimation->gameObject->ToLocal(player->Position()).xy() - _spineAimBone->WorldPosition();
    if (Length(way) < TooNear) return;
    float angle = Clamp(AngleOf(way), minAngleDeg, maxAngleDeg) + spineAimAngleOffsetDeg;
    _spineAimBone->angle = _boneAngle = Turned(_boneAngle, _spineAimBone->ToLocalAngle(angle));
}

COMPONENT(ShootPointPlayerAim)
void ShootPointPlayerAim::Describe(Fields& f) {
    FIELDS(positionSource, overrideSpineBoneRotation, skeletonAnimation, spineAimBoneName, spineAimAngleOffsetDeg, minAngleDeg, maxAngleDeg, smooth, turnSpeedDegPerSec);
}
