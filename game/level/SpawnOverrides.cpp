#include "game/level/SpawnOverrides.h"
#include "engine/scene/object.h"

void SpikesSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto spikes = instance.GetComponent<ISpikeStrip>();
    if (spikes && overrideSpikeCount) spikes->SetSpikeCount(spikeCount);
}

void SpikesSpawnOverrides::Describe(Fields& f) { FIELDS(overrideSpikeCount, spikeCount); }

void LaserSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto laser = instance.GetComponent<ILaser>();
    if (laser && HasAnyOverride()) laser->ApplyRuntimeOverrides(*this);
}

void LaserSpawnOverrides::Describe(Fields& f) {
    FIELDS(overrideDirection, direction, customDirection, overrideMode, mode, overrideTiming, activeDuration, inactiveDuration, overrideStartPhase,
           startPhase, overrideBeamLength, maxBeamLength);
}
