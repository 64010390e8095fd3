// Values that a spawn point may override on its items. Each record only has an effect on items of its kind.
#pragma once
#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "game/level/ObjectShooting.h"

class GameObject;
class TutorialTipSO;

class ISpikeStrip {
public:
    virtual ~ISpikeStrip() = default;
    virtual void SetSpikeCount(int count) = 0;            // at least 1
};

struct SpikesSpawnOverrides {
    bool overrideSpikeCount = false;
    int spikeCount = 4;
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};

class ISign {
public:
    virtual ~ISign() = default;
    virtual void SetContent(std::string text) = 0;        // `text` is a text or its key
    virtual void SetColor(Color color) = 0;
    virtual void SetSize(Vec2 size) = 0;                  // a size in the world
};

struct TextBillboardSpawnOverrides {
    bool overrideContent = false;
    std::string content;
    bool overrideColor = false;
    Color color;
    bool overrideSize = false;
    Vec2 size{10, 4};
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};

ENUM(LaserMode, Continuous, Pulsing, Proximity)
ENUM(BeamDirection, Down, Up, Left, Right, Custom)

struct LaserSpawnOverrides {
    bool overrideDirection = false;
    BeamDirection direction = BeamDirection::Down;
    Vec2 customDirection{0, -1};
    bool overrideMode = false;
    LaserMode mode = LaserMode::Pulsing;
    bool overrideTiming = false;
    float activeDuration = 1.5f, inactiveDuration = 1;    // seconds
    bool overrideStartPhase = false;
    float startPhase = 0;                                 // the part of the cycle that is already over at the start, 0 to 1
    bool overrideBeamLength = false;
    float maxBeamLength = 20;

    bool HasAnyOverride() const { return overrideDirection || overrideMode || overrideTiming || overrideStartPhase || overrideBeamLength; }
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};

class ILaser {
public:
    virtual ~ILaser() = default;
    virtual void ApplyRuntimeOverrides(const LaserSpawnOverrides& overrides) = 0;   // also restarts the laser
};

struct TutorialSpawnOverrides {
    Ref<TutorialTipSO> tip;
    bool overrideTriggerSize = false;
    Vec2 triggerSize{2, 4};
    bool HasAnyData() const { return tip || overrideTriggerSize; }
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};

class IPatrolling {
public:
    virtual ~IPatrolling() = default;
    virtual void SetPatrolPoints(const std::vector<Vec3>& points) = 0;   // the points are relative to its parent, which scrolls
    virtual void SetPatrolSpeed(float speed) = 0;         // units per second
    virtual void SetPatrolStartIndex(int startIndex) = 0;
};

struct EnemyPatrolSpawnOverrides {
    bool overridePatrolPoints = false;
    std::vector<Vec2> patrolOffsets;                      // the points are relative to the object's place
    bool overrideSpeed = false;
    float speed = 2;
    bool overrideStartIndex = false;
    int startIndex = 0;
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};

class IConfigurableShooter {
public:
    virtual ~IConfigurableShooter() = default;
    virtual void SetShootingPreset(ShootingConfigSO* preset) = 0;
    virtual void SetShootingEnabled(bool enabled) = 0;
};

struct EnemyShootingSpawnOverrides {
    bool overrideShootingEnabled = false;
    bool shootingEnabled = true;
    bool overridePreset = false;
    Ref<ShootingConfigSO> preset;
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};
