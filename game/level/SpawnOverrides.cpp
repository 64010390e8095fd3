#include "game/level/SpawnOverrides.h"
#include "game/hazards/ScalableSpikes.h"

void SpikesSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto spikes = instance.GetComponent<ScalableSpikes>();
    if (spikes && overrideSpikeCount) spikes->SetSpikeCount(spikeCount);
}

void SpikesSpawnOverrides::Describe(Fields& f) { FIELDS(overrideSpikeCount, spikeCount); }
