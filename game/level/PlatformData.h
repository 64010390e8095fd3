// A platform of a segment: of which kind, where, and how it differs from others of its kind.
#pragma once
#include "engine/scene/assets.h"
#include "game/level/ObjectMover.h"
#include <optional>

class LevelSegment;
class Sprite;

// A kind of platform.
class PlatformConfigSO : public Asset {
public:
    Ref<Template> prefab;
    float defaultWidth = 2;
    bool allowWidthOverride = true;
    float minWidth = 0.5f, maxWidth = 20;
    bool followSlope = true;                              // for platforms that don't say it themselves
    bool ignoreTheme = false;                             // keeps its own look in every theme

    // For authoring only.
    bool oneWay = true;
    Ref<Sprite> editorIcon;
    Color gizmoColor{0.5f, 0.8f, 1, 0.6f};
    std::string description;

    float ClampWidth(float width) const { return Clamp(width, minWidth, maxWidth); }
    float GetEffectiveWidth(float requested) const { return allowWidthOverride ? ClampWidth(requested) : defaultWidth; }
    void Describe(Fields& f);
};

// Values of the kind that a platform may override. Each only has an effect on kinds that use it.
struct PlatformRuntimeOverrides {
    bool overrideBounce = false;
    float bounceJumpForce = 18;
    bool overrideFalling = false;
    float fallingDelay = 0.35f, fallingGravityScale = 2.5f;
    bool overrideTeleport = false;
    Vec2 teleportOffset{8, 0};
    float teleportInvincibility = 0.5f;
    bool teleportAutoJump = true;                         // has no effect: nothing reads it

    void ApplyTo(GameObject* instance) const;
    void Describe(Fields& f);
};

struct PlatformData {
    Vec2 localPosition;
    bool relativeToGround = true;                         // localPosition.y counts from the ground line
    Ref<PlatformConfigSO> config;
    float widthOverride = 0;                              // with 0, the kind's own width applies
    std::optional<bool> followSlope;                      // leans with the ground line. Without a value, the kind decides
    float rotationOffset = 0;
    std::optional<PlatformRuntimeOverrides> runtimeOverrides;
    std::optional<ObjectMovement> movement;
    Ref<GameObject> instance;                             // set at run time

    bool IsValid() const { return GetPrefab(); }
    const Template* GetPrefab() const { return config ? config->prefab.get() : nullptr; }
    float GetEffectiveWidth() const;
    Vec3 GetWorldPosition(const LevelSegment& segment) const;
    Quat GetWorldRotation(const LevelSegment& segment) const;
    void ApplyRuntimeOverrides(GameObject* instance) const { if (runtimeOverrides) runtimeOverrides->ApplyTo(instance); }
    void SnapToGrid();
    void Describe(Fields& f);
};
