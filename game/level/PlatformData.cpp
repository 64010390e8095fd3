#include "game/level/PlatformData.h"
#include "engine/draw/sprite.h"
#include "game/level/LevelSegment.h"
#include "game/level/PlatformBase.h"

static constexpr float UsualWidth = 2;

float PlatformData::GetEffectiveWidth() const {
    if (!config) return widthOverride > 0 ? widthOverride : UsualWidth;
    return widthOverride > 0 ? config->GetEffectiveWidth(widthOverride) : config->defaultWidth;
}

Vec3 PlatformData::GetWorldPosition(const LevelSegment& segment) const { return segment.PlaceInWorld(localPosition, relativeToGround); }

Quat PlatformData::GetWorldRotation(const LevelSegment& segment) const {
    return Quat::Angle(rotationOffset + (followSlope.value_or(!config || config->followSlope) ? segment.SlopeAngle() : 0));
}

void PlatformData::SnapToGrid() { localPosition = LevelSegmentEditorConfigSO::Instance().Snap(localPosition); }

void PlatformRuntimeOverrides::ApplyTo(GameObject* instance) const {
    if (!instance) return;
    for (Component* part : instance->Components()) if (auto* platform = dynamic_cast<PlatformBase*>(part)) platform->ApplyOverrides(*this);
}

ASSET(PlatformConfigSO)
void PlatformConfigSO::Describe(Fields& f) {
    FIELDS(prefab, defaultWidth, allowWidthOverride, minWidth, maxWidth, followSlope, ignoreTheme, oneWay, editorIcon, gizmoColor, description);
}
void PlatformRuntimeOverrides::Describe(Fields& f) {
    FIELDS(overrideBounce, bounceJumpForce, overrideFalling, fallingDelay, fallingGravityScale, overrideTeleport, teleportOffset,
           teleportInvincibility, teleportAutoJump);
}
void PlatformData::Describe(Fields& f) {
    FIELDS(localPosition, relativeToGround, config, widthOverride, followSlope, rotationOffset, runtimeOverrides, movement);
    f["widthOverride"].Range(0, Infinity);
}
