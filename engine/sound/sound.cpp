#include "engine/sound/sound.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/sound/mixer.h"
#include "engine/storage/storage.h"
#include <SDL.h>
#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <map>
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

std::vector<std::string> ClipNames() { return FilesBelow(BakedFolder() + "/sound"); }

Asset* FindClip(std::string_view name) {
    static auto& clips = *[] {
        auto* all = new std::map<std::string, AudioClip*, std::less<>>;
        for (auto& clip : ClipNames()) (*all)[clip] = nullptr;
        return all;
    }();
    auto known = clips.find(name);
    if (known == clips.end()) return nullptr;
    AudioClip*& clip = known->second;
    if (clip) return clip;
    clip = Assets::Create<AudioClip>(known->first);
    if (std::filesystem::exists(BakedFolder() + "/sound/" + clip->name + ".wav")) clip->Read();   // effects are ready at once; music is opened when it begins
    return clip;
}
}

bool AudioClip::Read() {
    if (frames) return true;
    const std::string path = BakedFolder() + "/sound/" + name;
    packed = MapFile(path + ".ogg");                      // stays mapped, as clips are never freed
    const std::string_view file = packed.empty() ? MapFile(path + ".wav") : packed;
    if (file.empty()) return false;
    if (Unpacker sound(packed); sound.Good()) {
        rate = sound.Rate();
        frames = sound.Frames();
    } else if (Recording wave = ReadWave(file); wave.rate) {
        rate = wave.rate;
        frames = int(wave.samples.size() / 2);
        samples = {wave.samples.data(), [](auto*) {}};
    } else {
        LogError(path + ": expected a whole sound with two channels");
        packed = {};
        samples = std::make_unique<int16_t[]>(2);         // silence
        frames = 1;
    }
    return true;
}

[[maybe_unused]] static const bool clipsAreAssets = (Assets::AddSource({FindClip, ClipNames}), true);

void AudioMixer::SetLevel(const std::string& group, float decibels) { Levels()[group] = decibels; }
float AudioMixer::Level(const std::string& group) { auto l = Levels().find(group); return l == Levels().end() ? 0 : l->second; }

// ---- sources ----

void AudioSource::OnEnable() { if (playOnStart) Play(); }

void AudioSource::Play() {
    Stop();
    _awaits = clip && !clip->Read() && loop;              // music joins in when it has come; for an effect it would be too late
    if (!clip || !clip->frames) return;
    _began = Time::realtime;
    _end = _began + clip->Length() / Speed(*this);
    _voice = Voice::Start(*clip, {Gain(*this), Speed(*this), loop});
    _ticket = _voice ? _voice->ticket : 0;
}

void AudioSource::Stop() {
    _awaits = false;
    _began = _end = -1;
    // A paused device can't play a fade-out. One that was lost, as when a headset is unplugged, still calls the mixer.
    if (OurVoice()) _voice->End(recorded || (device && SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_PAUSED));
    _voice = nullptr;
}

bool AudioSource::IsPlaying() const { return _awaits || (_end >= 0 && (loop || Time::realtime < _end)); }
bool AudioSource::OurVoice() const { return _voice && _voice->ticket == _ticket; }

void AudioSource::Update() {
    if (_awaits && clip && clip->Read()) return Play();
    if (!_voice) return;
    if (!IsPlaying()) return Stop();
    if (OurVoice()) _voice->Change({Gain(*this), Speed(*this), loop});
}

// ---- the device ----

void StartSound() {
    if (device && SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED) StopSound();   // it was lost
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
