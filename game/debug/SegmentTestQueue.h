// Segments that a developer wants to come next. Not implemented yet: the queue stays empty, and the level isn't affected.
#pragma once
#include "game/level/LevelSegment.h"
#include <deque>
#include <optional>

class SegmentSequenceSO;

class SegmentTestQueue {
public:
    static inline std::optional<float> SpeedOverride;

    static void ForceNextSegment(const Template* /*segmentPrefab*/, int /*count*/ = 1) {}
    static void ForceSequence(const SegmentSequenceSO* /*sequence*/) {}
    static Template* ConsumeForcedSegment() { return nullptr; }
    static bool HasForcedSegment() { return !_queue.empty() || IsLooping(); }
    static int RemainingCount() { return int(_queue.size()); }
    static bool IsValidSegmentPrefab(const Template* prefab) { return prefab && prefab->Get<LevelSegment>(); }

    static void SetLoopMode(bool enabled) { _loopEnabled = enabled; }
    static bool LoopEnabled() { return _loopEnabled; }
    static bool IsLooping() { return _loopEnabled && _loopPrefab; }
    static void Clear() {
        _queue.clear();
        _loopPrefab = nullptr;
        _loopEnabled = false;
        SpeedOverride.reset();
    }
private:
    static inline std::deque<Ref<Template>> _queue;
    static inline Ref<Template> _loopPrefab;
    static inline bool _loopEnabled = false;
};
