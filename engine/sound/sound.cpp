#include "engine/sound/sound.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/sound/mixer.h"
#include "engine/storage/storage.h"
#include <SDL.h>
#include <algorithm>
#include <map>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

COMPONENT(AudioSource)

void AudioSource::Describe(Fields& f) { FIELDS(clip, volume, pitch, loop, playOnStart, group); }

namespace {
constexpr float Hearing = 1.66f;                          // half the volume is to sound half as loud: that takes ten decibels, not six
constexpr uint32_t FadeOut = 30;                          // milliseconds until the device has played a fade-out

SDL_AudioDeviceID device = 0;
int deviceRate = 44100;
bool recorded = false;                                    // RecordSound takes the place of a device
std::map<std::string, float, std::less<>>& Levels() { static auto* levels = new std::map<std::string, float, std::less<>>; return *levels; }

float Gain(const AudioSource& s) {
    float level = AudioMixer::Level("Master") + (s.group.empty() ? 0 : AudioMixer::Level(s.group));
    return s.volume > 0 ? std::pow(s.volume, Hearing) * std::pow(10.f, level / 20) : 0;
}
float Speed(const AudioSource& s) { return s.pitch > 0.01f ? std::min(s.pitch, 100.f) : 0.01f; }   // the mixer can't play backwards

// ---- clips ----

// The system reads ahead by itself, so that playing never waits for the disk, and may free the memory when others need it.
std::string_view MapFile(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY);
    if (file < 0) return {};
    struct stat about;
    size_t size = fstat(file, &about) == 0 ? size_t(about.st_size) : 0;
    void* bytes = size ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    close(file);
    if (bytes == MAP_FAILED) return {};
    posix_madvise(bytes, size, POSIX_MADV_WILLNEED);
    return {static_cast<const char*>(bytes), size};
}

// Music is packed, effects are not. Files stay mapped, as clips are never freed.
Asset* LoadClip(std::string_view name) {
    static std::map<std::string, AudioClip*, std::less<>> clips;
    if (auto known = clips.find(name); known != clips.end()) return known->second;
    const std::string path = BakedFolder() + "/sound/" + std::string(name);
    std::string_view packed = MapFile(path + ".ogg"), file = packed.empty() ? MapFile(path + ".wav") : packed;
    if (file.empty()) return nullptr;
    AudioClip*& clip = clips.emplace(name, nullptr).first->second;
    if (Unpacker music(packed); music.Good()) {
        clip = Assets::Create<AudioClip>(std::string(name));
        clip->rate = music.Rate();
        clip->frames = music.Frames();
        clip->packed = packed;
    } else if (Recording wave = ReadWave(file); wave.rate) {
        clip = Assets::Create<AudioClip>(std::string(name));
        clip->rate = wave.rate;
        clip->frames = int(wave.samples.size() / 2);
        clip->samples = {wave.samples.data(), [](auto*) {}};
    } else LogError(path + ": expected a whole sound with two channels");
    return clip;
}
std::vector<std::string> ClipNames() { return FilesBelow(BakedFolder() + "/sound"); }
}

[[maybe_unused]] static const bool clipsAreAssets = (Assets::AddSource({LoadClip, ClipNames}), true);

void AudioMixer::SetLevel(const std::string& group, float decibels) { Levels()[group] = decibels; }
float AudioMixer::Level(const std::string& group) { auto l = Levels().find(group); return l == Levels().end() ? 0 : l->second; }

// ---- sources ----

void AudioSource::OnEnable() { if (playOnStart) Play(); }

void AudioSource::Play() {
    Stop();
    if (!clip || !clip->frames) return;
    _began = Time::realtime;
    _end = _began + clip->Length() / Speed(*this);
    _voice = Voice::Start(*clip, {Gain(*this), Speed(*this), loop});
    _ticket = _voice ? _voice->ticket : 0;
}

void AudioSource::Stop() {
    _began = _end = -1;
    if (OurVoice()) _voice->End(recorded || SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_PLAYING);   // a paused device can't play a fade-out
    _voice = nullptr;
}

bool AudioSource::IsPlaying() const { return _end >= 0 && (loop || Time::realtime < _end); }
bool AudioSource::OurVoice() const { return _voice && _voice->ticket == _ticket; }

void AudioSource::Update() {
    if (!_voice) return;
    if (!IsPlaying()) return Stop();
    if (OurVoice()) _voice->Change({Gain(*this), Speed(*this), loop});
}

// ---- the device ----

void StartSound() {
    if (device || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    SDL_AudioSpec wanted = {}, got = {};
    wanted.freq = 44100; wanted.format = AUDIO_F32SYS; wanted.channels = 2; wanted.samples = 512;
    wanted.callback = [](void*, uint8_t* bytes, int size) { Mix({reinterpret_cast<float*>(bytes), size_t(size) / sizeof(float)}, deviceRate); };
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE);
    if (!device) return;
    deviceRate = got.freq;
    SDL_PauseAudioDevice(device, 0);
}

void StopSound() {
    recorded = false;
    if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
}

void SetSoundPaused(bool paused) {
    SilenceMix(paused);
    if (!device) return;
    if (paused) SDL_Delay(FadeOut);
    SDL_PauseAudioDevice(device, paused);
}

void RecordSound(std::span<float> out, int rate) {
    recorded = true;
    Mix(out, rate);
}
