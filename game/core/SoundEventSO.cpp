#include "game/core/SoundEventSO.h"

void SoundEventSO::Describe(Fields& f) { FIELDS(id, defaultVolume, defaultPitch); }
ASSET(SoundEventSO)
