#include "engine/skeleton/animation.h"
#include <algorithm>

namespace {
constexpr int MostMixed = 4;                              // animations on one track at a time; one more drops the oldest
}

const std::string& TrackEntry::Name() const { static const std::string none; return _animation ? _animation->name : none; }

AnimationState::~AnimationState() { Build(nullptr); }

void AnimationState::Build(const SkeletonData* data) {
    Clear();
    FreeDropped();
    std::ranges::fill(_completed, nullptr);
    _mixes.clear();
    _data = const_cast<SkeletonData*>(data);
    if (!data) return;
    defaultMix = data->defaultMix;
    for (Pose* pose : {&_pose, &_below, &_layer}) {
        pose->bones.assign(data->Bones().size(), {});
        pose->slots.assign(data->Slots().size(), {});
    }
}

// ---- playing and queueing ----

AnimationState::Track& AnimationState::At(int track) {
    if (size_t(track) >= _tracks.size()) _tracks.resize(size_t(track) + 1);
    return _tracks[size_t(track)];
}

TrackEntry* AnimationState::Current(int track) const { return track >= 0 && size_t(track) < _tracks.size() ? _tracks[size_t(track)].current : nullptr; }

TrackEntry* AnimationState::Make(std::string_view animation, bool loop) {
    const SkeletonData::Animation* found = _data ? _data->FindAnimation(animation) : nullptr;
    if (!found) return nullptr;
    auto* e = new TrackEntry;
    e->_animation = found;
    e->loop = loop;
    return e;
}

TrackEntry* AnimationState::Play(int track, std::string_view animation, bool loop) {
    TrackEntry* e = track < 0 ? nullptr : Make(animation, loop);
    if (!e) return nullptr;
    e->mixDuration = MixTime(At(track).current, e);
    Clear(At(track).queue);
    return Start(At(track), e);
}

TrackEntry* AnimationState::Queue(int track, std::string_view animation, bool loop, float delay) {
    TrackEntry* e = track < 0 ? nullptr : Make(animation, loop);
    return e ? Enqueue(At(track), e, delay) : nullptr;
}

TrackEntry* AnimationState::FadeOut(int track, float seconds) {
    if (!Current(track)) return nullptr;
    auto* e = new TrackEntry;
    e->mixDuration = seconds;
    Clear(At(track).queue);
    return Start(At(track), e);
}

TrackEntry* AnimationState::QueueFadeOut(int track, float seconds, float delay) {
    if (!Current(track)) return nullptr;
    auto* e = new TrackEntry;
    e = Enqueue(At(track), e, delay);
    e->mixDuration = seconds;
    return e;
}

TrackEntry* AnimationState::Start(Track& track, TrackEntry* entry) {
    TrackEntry* before = track.current;
    entry->_from = before;
    if (before && before->_from && before->_mixTime == 0) {   // it was never seen, as another one replaces it in the same frame
        entry->_from = std::exchange(before->_from, nullptr);
        Drop(before);
    }
    track.current = entry;
    TrackEntry* last = entry;
    for (int i = 1; i < MostMixed && last; i++) last = last->_from;
    if (last) Drop(std::exchange(last->_from, nullptr));
    return entry;
}

TrackEntry* AnimationState::Enqueue(Track& track, TrackEntry* entry, float delay) {
    entry->_delay = delay;
    entry->mixDuration = MixTime(track.queue.empty() ? track.current : track.queue.back(), entry);
    if (!track.current) return Start(track, entry);
    // It starts at the end of the current loop.
    if (track.queue.empty()) track.roundEnd = track.current->RoundEnd();
    track.queue.push_back(entry);
    return entry;
}

float AnimationState::MixTime(const TrackEntry* from, const TrackEntry* to) const {
    for (const Mix& m : _mixes) if (from && m.from == from->_animation && m.to == to->_animation) return m.seconds;
    return defaultMix;
}

void AnimationState::SetMix(std::string_view from, std::string_view to, float seconds) {
    const SkeletonData::Animation *a = _data ? _data->FindAnimation(from) : nullptr, *b = _data ? _data->FindAnimation(to) : nullptr;
    if (!a || !b) return;
    for (Mix& m : _mixes) if (m.from == a && m.to == b) { m.seconds = seconds; return; }
    _mixes.push_back({a, b, seconds});
}

void AnimationState::Clear(std::vector<TrackEntry*>& queue) {
    for (TrackEntry* e : queue) Drop(e);
    queue.clear();
}

void AnimationState::Clear(int track) {
    if (!Current(track)) return;
    Clear(At(track).queue);
    Drop(std::exchange(At(track).current, nullptr));
}

void AnimationState::Clear() { for (size_t i = 0; i < _tracks.size(); i++) Clear(int(i)); }

void AnimationState::Drop(TrackEntry* entry) {
    for (; entry; entry = std::exchange(entry->_from, nullptr)) _dropped.push_back(entry);
}

void AnimationState::FreeDropped() {
    if (_telling) return;
    for (TrackEntry* e : _dropped) delete e;
    _dropped.clear();
}

// ---- time ----

float TrackEntry::RoundEnd() const {
    float length = _animation ? _animation->length : 0;
    return !loop || length <= 0 ? length : (std::floor(_time / length) + 1) * length;
}

void AnimationState::Step(float seconds) {
    FreeDropped();
    for (Track& track : _tracks) if (track.current) Advance(track, seconds);
    if (_telling) return;                                 // called by a handler: the loop below goes on with what ended in this step
    _telling = true;
    for (size_t i = 0; i < _completed.size(); i++) if (TrackEntry* e = _completed[i].get()) e->OnComplete();   // they may play something else
    _completed.clear();
    _telling = false;
}

void AnimationState::Advance(Track& track, float seconds) {
    for (TrackEntry* e = track.current; e; e = e->_from) {
        float length = e->_animation ? e->_animation->length : 0, before = e->_time;
        e->_time += seconds * e->timeScale;
        e->_mixTime += seconds;
        bool ended = e->loop && length > 0 ? std::floor(e->_time / length) > std::floor(before / length) : !e->_complete && e->_time >= length;
        if (ended) { e->_complete = true; _completed.push_back(e); }
        if (e->_mixTime >= e->mixDuration) Drop(std::exchange(e->_from, nullptr));
    }
    TrackEntry* now = track.current;
    if (!track.queue.empty() && now->_time >= track.roundEnd + track.queue.front()->_delay) {
        TrackEntry* next = track.queue.front();
        track.queue.erase(track.queue.begin());
        next->_time = std::min(seconds, now->_time - track.roundEnd - next->_delay) * next->timeScale;
        Start(track, next);
        track.roundEnd = next->RoundEnd();
    } else if (!now->_animation && !now->_from && track.queue.empty()) Drop(std::exchange(track.current, nullptr));   // faded out
}

// ---- the pose ----

// Each entry on a track makes a full pose on top of the lower tracks, and is blended with the entry before it.
void AnimationState::Mixin(const TrackEntry& e, bool lowest) {
    if (e._from) Mixin(*e._from, lowest);
    _layer = _below;
    if (e._animation) {
        float length = e._animation->length;
        e._animation->AddTo(_layer, e.loop && length > 0 ? e._time - std::floor(e._time / length) * length : std::min(e._time, length), e.alpha);
    }
    bool alone = !e._from && lowest;                      // nothing to fade from
    _pose.Blend(_layer, alone || e.mixDuration <= 0 ? 1 : Clamp01(e._mixTime / e.mixDuration));
}

const Pose& AnimationState::Mixed() {
    _pose.Clear();
    bool lowest = true;
    for (Track& track : _tracks) {
        if (!track.current) continue;
        _below = _pose;
        Mixin(*track.current, lowest);
        lowest = false;
    }
    return _pose;
}
