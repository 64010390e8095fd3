// Plays a skeleton's animations, on tracks. A higher track overrides the lower ones, but only what it animates.
//
//     state.Play(0, "jump");
//     state.Queue(0, "run", true);
//     if (auto* blink = state.Play(1, "blink")) blink->OnComplete.Add(this, &Face::OpenEyes);
#pragma once
#include "engine/base/event.h"
#include "engine/skeleton/data.h"

// An animation on a track. Keep it as a Ref: it is destroyed some time after another has replaced it.
class TrackEntry final : public Thing {
public:
    const std::string& Name() const;                      // empty for a track that fades out
    bool loop = false;
    float timeScale = 1;
    float alpha = 1;                                      // how much it overrides the lower tracks, 0 to 1
    float mixDuration = 0;                                // seconds of cross-fade from the animation before it
    Event<> OnComplete;                                   // at its end, and at the end of every loop
    bool IsComplete() const { return _complete; }         // it has reached its end at least once
    float Time() const { return _time; }                  // seconds since its start, over all loops
private:
    friend class AnimationState;
    float RoundEnd() const;
    const SkeletonData::Animation* _animation = nullptr;
    TrackEntry* _from = nullptr;                          // the animation from which it fades
    float _time = 0, _mixTime = 0, _delay = 0;
    bool _complete = false;
};

class AnimationState {
public:
    AnimationState() = default;
    AnimationState(const AnimationState&) = delete;
    AnimationState& operator=(const AnimationState&) = delete;
    ~AnimationState();
    void Build(const SkeletonData* data);                 // starts with no animation, and with the cross-fades of the data

    TrackEntry* Play(int track, std::string_view animation, bool loop = false);      // nullptr and nothing new when there is none of that name
    TrackEntry* Queue(int track, std::string_view animation, bool loop = false, float delay = 0);   // starts when the one before it ends, or its current loop
    TrackEntry* FadeOut(int track, float seconds);                                   // fades to the pose of the lower tracks
    TrackEntry* QueueFadeOut(int track, float seconds, float delay = 0);
    void Clear(int track);                                // ends the track at once, without fading
    void Clear();

    TrackEntry* Current(int track) const;                 // nullptr when nothing plays there
    float defaultMix = 0;
    void SetMix(std::string_view from, std::string_view to, float seconds);          // sets the seconds of cross-fade from one animation to another

    void Step(float seconds);                             // raises OnComplete
    const Pose& Mixed();                                  // the current pose of all tracks together

private:
    struct Track {
        TrackEntry* current = nullptr;
        std::vector<TrackEntry*> queue;
        float roundEnd = 0;                               // the time of the current entry at which the queue may start
    };
    struct Mix { const SkeletonData::Animation *from, *to; float seconds; };
    Track& At(int track);
    TrackEntry* Make(std::string_view animation, bool loop);
    TrackEntry* Start(Track& track, TrackEntry* entry);
    TrackEntry* Enqueue(Track& track, TrackEntry* entry, float delay);
    float MixTime(const TrackEntry* from, const TrackEntry* to) const;
    void Clear(std::vector<TrackEntry*>& queue);
    void Drop(TrackEntry* entry);                         // also drops the entries from which it fades
    void FreeDropped();
    void Advance(Track& track, float seconds);
    void Mixin(const TrackEntry& entry, bool lowest);

    Ref<SkeletonData> _data;
    std::vector<Track> _tracks;
    std::vector<Mix> _mixes;
    std::vector<TrackEntry*> _dropped;                    // freed in the next step: one of them may be raising OnComplete
    std::vector<Ref<TrackEntry>> _completed;
    bool _telling = false;                                // true while OnComplete of the tracks is being raised
    Pose _pose, _below, _layer;
};
