#include "game/core/SoundManager.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/MusicTrackSO.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SettingsManager.h"
#include "game/core/SingleInstance.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"

COMPONENT(SoundManager)
ASSET(SoundLibrarySO)
ASSET(MusicTrackSO)
ASSET(MusicLibrarySO)

namespace {
constexpr float MinDb = -80;                              // as good as silent
constexpr float PausedMusicDb = -10, PausedMusicFade = 25;   // the music fades by PausedMusicFade decibels per second, there and back
constexpr float GoOverTime = 0.3f;                        // seconds in which the old music fades out before the new one starts
constexpr double Together = 0.03;                         // seconds within which equal sounds are heard as one
constexpr float TogetherVolume = 0.35f;                   // a factor for each further one: any number is hardly louder than the first
constexpr int MostTogether = 3;                           // more wouldn't be heard, but would take the sources of other sounds
constexpr float SemitonesOfOctave = 12;
constexpr float GoldenRatio = 0.618034f;                  // steps of this fill a range evenly, and no two neighbours are near each other
}

void SoundLibrarySO::Describe(Fields& f) { FIELDS(sounds); }
void MusicLibrarySO::Describe(Fields& f) { FIELDS(tracks); }
void MusicTrackSO::Describe(Fields& f) {
    FIELDS(id, tags, clip, introClip, variations, useVariations, avoidImmediateRepeat, loop, useLoopRegion, loopStart, loopEnd, defaultVolume, defaultPitch,
           outputMixerGroup, fadeInTime, fadeOutTime, transitionMode, duckSfxBy, duckAttack, duckRelease, bpm, beatsPerBar, mixerSnapshot, snapshotBlendTime);
}
void SoundManager::Describe(Fields& f) {
    FIELDS(musicSource, sfxSourcePrefab, sfxMixerGroup, soundLibrary, musicLibrary, initialPoolSize, maxAdditionalSources);
    SHOW(masterVolume, musicVolume, sfxVolume, _silent);
}

template <class T> static T* FirstOfId(const std::vector<Ref<T>>& all, const std::string& id) {
    for (auto& entry : all) if (entry && entry->id == id) return entry.get();
    return nullptr;
}
SoundEventSO* SoundLibrarySO::GetEvent(const std::string& id) const { return FirstOfId(sounds, id); }
MusicTrackSO* MusicLibrarySO::GetTrack(const std::string& id) const { return FirstOfId(tracks, id); }

void SoundManager::Awake() {
    if (!BecomeInstance(this)) return;
    ServiceLocator::Register<ISoundService>(this);
    SettingsManager::ApplyMasterVolume = [](float value) { if (Instance) Instance->SetVolume(value); };
    masterVolume = Clamp01(SettingsManager::MasterVolume());
    musicVolume = Clamp01(SettingsManager::MusicVolume());
    sfxVolume = Clamp01(SettingsManager::SFXVolume());
    EventBus::Instance().Subscribe(_heard, this, &SoundManager::OnMusicVolume);
    EventBus::Instance().Subscribe(_heard, this, &SoundManager::OnSFXVolume);
    for (int i = 0; i < initialPoolSize && sfxSourcePrefab; i++) NewSource()->gameObject->SetActive(false);
    ApplyVolumeToOutputs();
}

void SoundManager::SetSilent(bool silent) {
    _silent = silent;
    SetSoundPaused(_silent || _aside);
}

void SoundManager::OnApplicationPause(bool aside) {
    _aside = aside;
    SetSoundPaused(_silent || _aside);
}

// ---- effects ----

AudioSource* SoundManager::NewSource() {
    auto source = Instantiate(sfxSourcePrefab.get(), gameObject)->GetComponent<AudioSource>();
    if (!sfxMixerGroup.empty()) source->group = sfxMixerGroup;
    source->playOnStart = false;
    sfxPool.push_back(source);
    return source;
}

AudioSource* SoundManager::GetFreeSFXSource() {
    for (auto& source : sfxPool) if (!source->IsPlaying()) return source.get();
    if (sfxSourcePrefab && createdExtraSources < maxAdditionalSources) { createdExtraSources++; return NewSource(); }
    return sfxPool.empty() ? nullptr : sfxPool.front().get();   // cut off by the new sound
}

float SoundManager::MelodyPitch(const SoundEventSO& sound) {
    if (sound.melody.empty()) return 1;
    Song& song = _songs[&sound];
    song.note = Time::realtime - song.sungAt < sound.melodyPause ? song.note + 1 : 0;
    if (song.note == sound.melody.size()) song.note -= size_t(std::clamp(sound.melodyLoop, 1, int(sound.melody.size())));
    song.sungAt = Time::realtime;
    return std::exp2(sound.melody[song.note] / SemitonesOfOctave);
}

// Doesn't use Random: a run has to be the same with and without sound.
float SoundManager::VariedPitch(const SoundEventSO& sound) {
    _variation = std::fmod(_variation + GoldenRatio, 1.f);
    return std::exp2(sound.vary * (2 * _variation - 1) / SemitonesOfOctave);
}

float SoundManager::VolumeOf(const SoundEventSO& effect) const { return masterVolume * effect.defaultVolume * sfxVolume; }

void SoundManager::PlaySFX(const std::string& soundId) {
    if (!soundLibrary || soundId.empty()) return;
    const SoundEventSO* sound = soundLibrary->GetEvent(soundId);
    if (!sound && !Shipping) LogErrorOnce("SoundManager", "there is no sound '" + soundId + "' in the list 'sounds'");
    PlaySFX(sound);
}

void SoundManager::PlaySFX(const SoundEventSO* soundEvent) {
    if (!soundEvent || !soundEvent->clip) return;
    const auto justBegun = std::ranges::count_if(sfxPool, [&](auto& s) { return s->clip == soundEvent->clip && Time::realtime - s->Began() < Together; });
    if (justBegun >= MostTogether) return;
    AudioSource* source = GetFreeSFXSource();
    if (!source) return;
    source->gameObject->SetActive(true);
    source->volume = VolumeOf(*soundEvent) * std::pow(TogetherVolume, float(justBegun));
    source->pitch = soundEvent->defaultPitch * MelodyPitch(*soundEvent) * VariedPitch(*soundEvent);
    source->clip = soundEvent->clip;
    source->Play();
}

// ---- music ----

void SoundManager::PlayMusic(const MusicTrackSO* track) {
    if (!track) return;
    _withoutBeat = track->introClip ? track : nullptr;
    if (_withoutBeat && track->clip) track->clip->Read();  // now, as the beat has to begin at once
    GoOverTo({track->introClip ? track->introClip : track->clip, track->loop || _withoutBeat, track->defaultVolume});
}
void SoundManager::PlayMusic(const std::string& trackId) {
    if (musicLibrary && !trackId.empty()) PlayMusic(musicLibrary->GetTrack(trackId));
}
void SoundManager::PlayMusic(AudioClip* music, bool loop) {
    if (music) _withoutBeat = nullptr;
    GoOverTo({music, loop});
}

// At once: its first beat falls on the call. Only if the clip is still on its way, the introduction goes on until then.
void SoundManager::StartBeat() {
    auto* track = std::exchange(_withoutBeat, nullptr).get();
    if (!track || !track->clip) return;
    const Music beat = {track->clip, track->loop, track->defaultVolume};
    if (track->clip->Read()) StartMusic(beat); else GoOverTo(beat);
}

void SoundManager::GoOverTo(const Music& next) {
    if (!musicSource || !next.clip) return;
    const bool isReady = next.loop || next.clip->Read();  // what loops joins in by itself when it has come
    if (!musicSource->IsPlaying() && isReady) return StartMusic(next);
    if (_fade && _next == next) return;                   // already on its way
    StopRoutine(_fade);
    const bool isSame = musicSource->clip == next.clip && musicSource->loop == next.loop;
    if (isSame) musicSource->volume = musicVolume * masterVolume * next.volume;   // keeps playing
    else _fade = StartRoutine(FadeOutMusic(GoOverTime, next));
}

void SoundManager::StartMusic(const Music& music) {
    if (!musicSource || !music.clip) return;
    StopRoutine(_fade);
    musicSource->volume = musicVolume * masterVolume * music.volume;
    musicSource->clip = music.clip;
    musicSource->loop = music.loop;
    musicSource->Play();
}

void SoundManager::StopMusic(float fadeOutTime) {
    _withoutBeat = nullptr;
    StopRoutine(_fade);
    if (musicSource) _fade = StartRoutine(FadeOutMusic(fadeOutTime, {}));
}

Routine SoundManager::FadeOutMusic(float duration, Music next) {
    _next = next;
    while (next.clip && !next.clip->Read()) co_await NextFrame();   // what plays goes on until the next has come
    float from = musicSource->volume;
    auto step = [&](float t) { musicSource->volume = from * (1 - Clamp01(t)); };
    co_await TweenSteps(duration, step);
    musicSource->Stop();
    ApplyVolumeToOutputs();
    StartMusic(next);
}

void SoundManager::KeepMusicUp(const Component* screen) { _loudScreen = screen; }

void SoundManager::Update() {
    if (!musicSource || musicSource->group.empty()) return;
    float now = AudioMixer::Level(musicSource->group);
    const bool isPaused = IRun::Current() && IRun::Current()->State == GameplayState::Paused;
    float wanted = isPaused && !_loudScreen ? PausedMusicDb : 0;
    if (now != wanted) AudioMixer::SetLevel(musicSource->group, MoveTowards(now, wanted, PausedMusicFade * Time::unscaledDeltaTime));
}

// ---- volumes ----

void SoundManager::SetVolume(float value) {
    value = Clamp01(value);
    if (Approximately(value, masterVolume)) return;
    masterVolume = value;
    ApplyVolumeToOutputs();
}
void SoundManager::OnMusicVolume(const MusicVolumeChangedEvent& e) {
    musicVolume = e.Value;
    if (musicSource) musicSource->volume = masterVolume * musicVolume;
}
void SoundManager::OnSFXVolume(const SFXVolumeChangedEvent& e) { sfxVolume = e.Value; }

// The volumes of the sources already hold the master volume, so the mixer's master only switches everything off.
void SoundManager::ApplyVolumeToOutputs() {
    if (musicSource) musicSource->volume = musicVolume * masterVolume;
    AudioMixer::SetLevel("Master", masterVolume > 0.0001f ? 0 : MinDb);
}
