#include "game/core/SoundEventSO.h"

void SoundEventSO::Describe(Fields& f) { FIELDS(id, clip, defaultVolume, defaultPitch, melody, melodyPause, vary); }
ASSET(SoundEventSO)
