#include "game/core/SoundLoop.h"
#include "engine/base/time.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/SoundManager.h"

static constexpr float FadeTime = 0.15f;                  // real seconds from silence to full volume

COMPONENT(SoundLoop)
void SoundLoop::Describe(Fields& f) {
    FIELDS(sound, volume, reach, playing);
    SHOW(_loudness);
}

void SoundLoop::Awake() {
    _source = gameObject->AddComponent<AudioSource>();
    _source->loop = true;
    _source->group = "SFX";
}

float SoundLoop::Nearness() const {
    IRun* run = IRun::Current();
    if (!run || !run->GetPlayer() || !run->ShouldSimulateWorld() || Time::deltaTime <= 0) return 0;
    float way = Length((run->GetPlayer()->SceneObject()->Position() - gameObject->Position()).xy());
    return Clamp01(1 - way / reach);
}

void SoundLoop::Update() {
    auto* sounds = SoundManager::Instance.get();
    if (!sounds || !sound) return;
    _loudness = MoveTowards(_loudness, playing ? Nearness() : 0, Time::unscaledDeltaTime / FadeTime);
    _source->volume = sounds->VolumeOf(*sound) * volume * _loudness;
    _source->pitch = sound->defaultPitch;
    _source->clip = sound->clip;
    if (_loudness <= 0) _source->Stop();
    else if (!_source->IsPlaying()) _source->Play();
}
