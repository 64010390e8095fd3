// What a spawn point may change on the items it places. Each record only touches items that it fits.
#pragma once
#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"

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
    float startPhase = 0;                                 // cycles
    bool overrideBeamLength = false;
    float maxBeamLength = 20;

    bool HasAnyOverride() const { return overrideDirection || overrideMode || overrideTiming || overrideStartPhase || overrideBeamLength; }
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};

class ILaser {
public:
    virtual ~ILaser() = default;
    virtual void ApplyRuntimeOverrides(const LaserSpawnOverrides& overrides) = 0;   // and starts anew with them
};

struct TutorialSpawnOverrides {
    Ref<TutorialTipSO> tip;
    bool overrideTriggerSize = false;
    Vec2 triggerSize{2, 4};
    bool HasAnyData() const { return tip || overrideTriggerSize; }
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};
