#include "engine/sound/mixer.h"
#include "engine/base/math.h"
#include "engine/sound/sound.h"
#include <algorithm>

namespace {
constexpr float GlideTime = 0.005f;                       // seconds from silence to full volume
constexpr float Ceiling = 0.78f;                          // louder peaks turn the whole mix down. Below 1, as the wave may rise higher between samples
constexpr float Recovery = 0.15f;                         // seconds until it has nearly recovered

Voice voices[64];
uint32_t tickets = 0;
std::atomic<bool> silenced = false;
float opened = 1, loudest = 0;                            // Only for the mixer's thread. opened: 0 while silenced. loudest: the recent peak
}

// ---- on the game's thread ----

Voice* Voice::Start(const AudioClip& clip, const Values& values) {
    auto silent = std::ranges::find_if(voices, [](auto& v) { return v._state.load(std::memory_order_acquire) == Silent; });
    if (silent == std::end(voices)) return nullptr;
    Voice& v = *silent;
    v.Change(values);
    v.ticket = ++tickets;
    v._clip = &clip;
    v._unpacker = clip.packed.empty() ? nullptr : std::make_unique<Unpacker>(clip.packed);
    v._ahead = clip.samples ? std::span(clip.samples.get(), size_t(clip.frames) * 2) : std::span<const int16_t>();
    v._last = v._next = {};
    v._between = 1;
    v._gain = values.gain;
    v._over = false;
    v._state.store(Sounds, std::memory_order_release);
    return &v;
}

void Voice::Change(const Values& values) {
    _wantedGain = values.gain;
    _speed = values.speed;
    _loop = values.loop;
}

void Voice::End(bool heard) {
    State sounds = Sounds;
    _state.compare_exchange_strong(sounds, heard ? Ends : Silent);   // it may just have ended by itself
}

void SilenceMix(bool silent) { silenced = silent; }
bool IsMixSilenced() { return silenced; }

// ---- on the device's thread ----

Voice::Frame Voice::Read() {
    if (_ahead.empty() && _unpacker) _ahead = _unpacker->Next();
    if (_ahead.empty() && _loop) {
        if (_unpacker) { _unpacker->Restart(); _ahead = _unpacker->Next(); }
        else _ahead = {_clip->samples.get(), size_t(_clip->frames) * 2};
    }
    _over = _ahead.empty();
    if (_over) return {};
    Frame frame{float(_ahead[0]) / 32768, float(_ahead[1]) / 32768};
    _ahead = _ahead.subspan(2);
    return frame;
}

Voice::Frame Voice::Next(double step) {
    for (; _between >= 1 && !_over; _between--) _last = std::exchange(_next, Read());
    const float part = float(std::exchange(_between, _between + step));
    return {Lerp(_last.left, _next.left, part), Lerp(_last.right, _next.right, part)};
}

void Voice::AddTo(std::span<float> out, int rate) {
    const State state = _state.load(std::memory_order_acquire);
    if (state == Silent) return;
    const double step = double(_speed) * _clip->rate / rate;
    const float wanted = state == Ends ? 0 : float(_wantedGain), glide = 1 / (GlideTime * float(rate));
    for (size_t i = 0; i < out.size(); i += 2) {
        const Frame frame = Next(step);
        _gain = MoveTowards(_gain, wanted, glide);
        if (_over || (state == Ends && _gain <= 0)) return _state.store(Silent, std::memory_order_release);
        out[i] += frame.left * _gain;
        out[i + 1] += frame.right * _gain;
    }
}

std::span<Voice> Voice::All() { return voices; }

size_t Voice::Render(std::span<float> out, int rate) {
    const double step = double(_speed) * _clip->rate / rate;
    for (size_t i = 0; i < out.size(); i += 2) {
        const Frame frame = Next(step);
        if (_over) return i;
        out[i] = frame.left;
        out[i + 1] = frame.right;
    }
    return out.size();
}

void Mix(std::span<float> out, int rate) {
    std::ranges::fill(out, 0.f);
    if (silenced && opened <= 0) return;
    for (Voice& v : voices) v.AddTo(out, rate);
    const float glide = 1 / (GlideTime * float(rate)), recovery = std::exp(-1 / (Recovery * float(rate)));
    for (size_t i = 0; i < out.size(); i += 2) {
        opened = MoveTowards(opened, silenced ? 0 : 1, glide);
        loudest = std::max({std::abs(out[i]), std::abs(out[i + 1]), loudest * recovery});
        const float scale = opened * std::min(1.f, Ceiling / std::max(loudest, Ceiling));
        out[i] *= scale;
        out[i + 1] *= scale;
    }
}
