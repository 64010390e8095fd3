#include "game/core/SoundEventSO.h"
#include "game/core/Logger.h"

void SoundEventSO::Describe(Fields& f) { FIELDS(id, clip, defaultVolume, defaultPitch, melody, melodyLoop, melodyPause, vary); }
ASSET(SoundEventSO)
void SoundEventSO::OnValidate() {
    if (id.empty()) id = name;
    if (!clip) clip = Assets::Find<AudioClip>(id);
    if (!clip) Logger::LogWarning("[SoundEventSO] '" + name + "' has no clip, and none is called '" + id + "'.");
}
