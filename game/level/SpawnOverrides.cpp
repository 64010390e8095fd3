#include "game/level/SpawnOverrides.h"
#include "engine/scene/object.h"

void SpikesSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto spikes = instance.GetComponent<ISpikeStrip>();
    if (spikes && overrideSpikeCount) spikes->SetSpikeCount(spikeCount);
}

void SpikesSpawnOverrides::Describe(Fields& f) { FIELDS(overrideSpikeCount, spikeCount); }
