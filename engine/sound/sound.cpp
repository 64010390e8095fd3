#include "engine/sound/sound.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/storage/storage.h"
#include <SDL.h>
#include <algorithm>
#include <atomic>
#include <cstring>
#include <map>
#include <mutex>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

COMPONENT(AudioSource)

void AudioSource::Describe(Fields& f) { FIELDS(clip, volume, pitch, loop, playOnStart, group); }

// ---- the mixer: runs on the device's thread, under one short lock ----

namespace {
struct Voice {
    const AudioClip* clip = nullptr;                      // clips live as long as the process
    double at = 0;
    float pitch = 1, gain = 0, wanted = 0;                // the gain glides, so that a change doesn't click
    bool loop = false, ending = false;                    // ending: silent in a moment
    uint32_t ticket = 0;
};
constexpr int VoiceCount = 64;
constexpr float GlideTime = 0.005f;

SDL_AudioDeviceID device = 0;
int deviceRate = 44100;
std::mutex voiceLock;
Voice voices[VoiceCount];
uint32_t tickets = 0;
std::map<std::string, float, std::less<>>& Levels() { static auto* levels = new std::map<std::string, float, std::less<>>; return *levels; }

void Mix(void*, uint8_t* bytes, int size) {
    auto* out = reinterpret_cast<float*>(bytes);
    int count = size / int(2 * sizeof(float));
    std::memset(bytes, 0, size_t(size));
    std::lock_guard guard(voiceLock);
    float glide = 1.f / (GlideTime * float(deviceRate));
    for (Voice& v : voices) {
        if (!v.clip) continue;
        const int16_t* samples = v.clip->samples.get();
        double step = double(v.pitch) * v.clip->rate / deviceRate;
        int frames = v.clip->frames;
        for (int i = 0; i < count; i++) {
            if (v.at >= frames) {
                if (!v.loop) { v.clip = nullptr; break; }
                v.at = std::fmod(v.at, frames);
            }
            v.gain = MoveTowards(v.gain, v.wanted, glide);
            if (v.ending && v.gain <= 0) { v.clip = nullptr; break; }
            int from = int(v.at), to = from + 1 < frames ? from + 1 : v.loop ? 0 : from;
            float between = float(v.at - from), scale = v.gain / 32768;
            for (int side = 0; side < 2; side++)
                out[2 * i + side] += Lerp(float(samples[2 * from + side]), float(samples[2 * to + side]), between) * scale;
            v.at += step;
        }
    }
    for (int i = 0; i < 2 * count; i++) {                 // bend what is too loud instead of cutting it off
        float s = out[i], loud = std::abs(s);
        if (loud > 0.7f) out[i] = std::copysign(0.7f + 0.3f * std::tanh((loud - 0.7f) / 0.3f), s);
    }
}

float Gain(const AudioSource& s) {
    float level = AudioMixer::Level("Master") + (s.group.empty() ? 0 : AudioMixer::Level(s.group));
    return s.volume > 0 ? s.volume * std::pow(10.f, level / 20) : 0;
}
float Speed(const AudioSource& s) { return s.pitch > 0.01f ? std::min(s.pitch, 100.f) : 0.01f; }   // the mixer only runs forwards, and within the sound

// ---- clips ----

uint32_t Number(const char* bytes, int size) {
    uint32_t n = 0;
    for (int i = size; i-- > 0;) n = n << 8 | uint8_t(bytes[i]);
    return n;
}

// The system reads it ahead on its own, so that nobody waits for the music, and it takes no memory that others need.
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

Asset* LoadClip(std::string_view name) {
    static std::map<std::string, AudioClip*, std::less<>> clips;
    if (auto known = clips.find(name); known != clips.end()) return known->second;
    std::string path = BakedFolder() + "/sound/" + std::string(name) + ".wav";
    std::string_view file = MapFile(path);
    if (file.empty()) return nullptr;
    AudioClip* clip = nullptr;
    constexpr size_t HeadSize = 44;
    const char* head = file.data();
    bool good = file.size() >= HeadSize && file.starts_with("RIFF") && file.substr(36).starts_with("data")
        && Number(head + 22, 2) == 2 && Number(head + 34, 2) == 16;
    uint32_t size = good ? Number(head + 40, 4) : 0;
    if (!good || size % 4 || size > file.size() - HeadSize)
        LogError(path + ": expected a whole sound with two channels of 16 bits");
    else {
        clip = Assets::Create<AudioClip>(std::string(name));
        clip->rate = int(Number(head + 24, 4));
        clip->frames = int(size / 4);
        clip->samples = {reinterpret_cast<const int16_t*>(head + HeadSize), [](auto*) {}};   // stays mapped, as clips stay
    }
    clips.emplace(name, clip);
    return clip;
}
}

[[maybe_unused]] static const bool clipsAreAssets = (Assets::AddSource(LoadClip), true);

void AudioMixer::SetLevel(const std::string& group, float decibels) { Levels()[group] = decibels; }
float AudioMixer::Level(const std::string& group) { auto l = Levels().find(group); return l == Levels().end() ? 0 : l->second; }

// ---- sources ----

void AudioSource::OnEnable() { if (playOnStart) Play(); }

void AudioSource::Play(float from) {
    Stop();
    if (!clip || !clip->frames) return;
    _end = Time::realtime + (clip->Length() - from) / Speed(*this);
    std::lock_guard guard(voiceLock);
    for (int i = 0; i < VoiceCount; i++) {
        Voice& v = voices[i];
        if (v.clip) continue;
        float gain = Gain(*this);
        v = {clip.get(), double(from) * clip->rate, Speed(*this), gain, gain, loop, false, ++tickets};
        _voice = i;
        _ticket = v.ticket;
        return;
    }
}

void AudioSource::Stop() {
    _end = -1;
    if (_voice < 0) return;
    std::lock_guard guard(voiceLock);
    if (Voice& v = voices[_voice]; v.ticket == _ticket) {
        v.wanted = 0;
        v.ending = true;
        if (!device) v.clip = nullptr;                    // nobody mixes it to its end
    }
    _voice = -1;
}

bool AudioSource::IsPlaying() const { return _end >= 0 && (loop || Time::realtime < _end); }

float AudioSource::PlayedTo() const {
    std::lock_guard guard(voiceLock);
    const Voice* v = _voice >= 0 && voices[_voice].ticket == _ticket ? &voices[_voice] : nullptr;
    return v && v->clip ? float(v->at / v->clip->rate) : 0;
}

void AudioSource::Update() {
    if (_voice < 0) return;
    if (!IsPlaying()) return Stop();
    std::lock_guard guard(voiceLock);
    Voice& v = voices[_voice];
    if (v.ticket == _ticket) { v.wanted = Gain(*this); v.pitch = Speed(*this); v.loop = loop; }
}

// ---- the device ----

void StartSound() {
    if (device || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    SDL_AudioSpec wanted = {}, got = {};
    wanted.freq = 44100; wanted.format = AUDIO_F32SYS; wanted.channels = 2; wanted.samples = 512; wanted.callback = Mix;
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE);
    if (!device) return;
    deviceRate = got.freq;
    SDL_PauseAudioDevice(device, 0);
}

void StopSound() { if (device) SDL_CloseAudioDevice(std::exchange(device, 0)); }
void SetSoundPaused(bool paused) { if (device) SDL_PauseAudioDevice(device, paused); }
