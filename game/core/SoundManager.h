// Plays the game's music on one source and its effects on a limited pool of sources.
#pragma once
#include "engine/base/event.h"
#include "engine/sound/sound.h"
#include <unordered_map>

class SoundEventSO;
struct MusicVolumeChangedEvent;
struct SFXVolumeChangedEvent;
class MusicTrackSO;
class SoundLibrarySO;
class MusicLibrarySO;

class ISoundService {
public:
    virtual ~ISoundService() = default;
    virtual void PlaySFX(const std::string& soundId) = 0; // an unknown one is ignored
    virtual void PlaySFX(const SoundEventSO* soundEvent) = 0;
    virtual void PlayMusic(const MusicTrackSO* track) = 0;   // a track that plays already goes on, another one fades out first
    virtual void PlayMusic(const std::string& trackId) = 0;
    virtual void PlayMusic(AudioClip* music, bool loop = true) = 0;
    virtual void StartBeat() = 0;                         // goes on from the track's introClip to its clip
    virtual void StopMusic(float fadeOutTime = 0.5f) = 0;
    virtual float GetVolume() const = 0;
    virtual void SetVolume(float value) = 0;              // the master volume, 0 to 1
};

class SoundManager : public Component, public ISoundService {
public:
    static inline Ref<SoundManager> Instance;

    void PlaySFX(const std::string& soundId) override;
    void PlaySFX(const SoundEventSO* soundEvent) override;
    void PlayMusic(const MusicTrackSO* track) override;
    void PlayMusic(const std::string& trackId) override;
    void PlayMusic(AudioClip* music, bool loop = true) override;
    void StartBeat() override;
    void StopMusic(float fadeOutTime = 0.5f) override;
    float VolumeOf(const SoundEventSO& effect) const;     // the volume that the player has set for it
    float GetVolume() const override { return masterVolume; }
    void SetVolume(float value) override;
    void SetSilent(bool silent);                          // while an ad is shown; all sounds then resume where they stopped
    void KeepMusicUp(const Component* screen);            // as long as this screen exists, a pause doesn't lower the music

    Ref<AudioSource> musicSource;
    Ref<Template> sfxSourcePrefab;
    std::string sfxMixerGroup = "SFX";
    Ref<SoundLibrarySO> soundLibrary;
    Ref<MusicLibrarySO> musicLibrary;
    int initialPoolSize = 10, maxAdditionalSources = 20;

    void Awake() override;
    void Update() override;                               // lowers the music while the run is paused
    void OnApplicationPause(bool aside) override;
    void Describe(Fields& f);
private:
    AudioSource* NewSource();
    float MelodyPitch(const SoundEventSO& sound);
    float VariedPitch(const SoundEventSO& sound);
    AudioSource* GetFreeSFXSource();
    struct Music {
        Ref<AudioClip> clip;
        bool loop = true;
        float volume = 1;                                 // the volume of this track, which is multiplied with the others
        bool operator==(const Music&) const = default;
    };
    void GoOverTo(const Music& next);
    void StartMusic(const Music& music);
    Routine FadeOutMusic(float duration, Music next);
    void ApplyVolumeToOutputs();
    void OnMusicVolume(const MusicVolumeChangedEvent& e);
    void OnSFXVolume(const SFXVolumeChangedEvent& e);     // changes effects that start from now on

    float masterVolume = 1, musicVolume = 1, sfxVolume = 1;   // as the player has set them, 0 to 1
    bool _silent = false, _aside = false;
    std::vector<Ref<AudioSource>> sfxPool;                // the pool only grows
    int createdExtraSources = 0;
    RoutineHandle _fade;
    Music _next;                                          // the music that plays after the fade
    struct Song { size_t note = 0; double sungAt = -Infinity; };
    std::unordered_map<Ref<const SoundEventSO>, Song> _songs;   // how far each melody has got: coins may lie where another one plays
    float _variation = 0;                                 // a random value from 0 to 1
    Ref<const MusicTrackSO> _withoutBeat;                 // the track whose introClip plays, until StartBeat
    Ref<const Component> _loudScreen;                     // see KeepMusicUp
    Subscriptions _heard;
};
