// Decides which segment comes next: queued endings first, then what the startup queue holds (the level's start, and later its easy
// road before the gate), then weighted picks in a rhythm of hard segments and breathers.
#pragma once
#include "engine/base/random.h"
#include "game/level/LevelSequencesSO.h"

class SegmentTagSO;

enum class BreatherReason { None, BreatherInterval, MaxConsecutiveHard, Both };

// One play-through of a sequence.
class RuntimeSequence {
public:
    explicit RuntimeSequence(SegmentSequenceSO* source, bool forceLooping = false) : source(source), forceLooping(forceLooping) {}
    Ref<SegmentSequenceSO> source;
    bool forceLooping;                                    // starts again instead of ending

    // The next template. If it may not follow `previous`: nullptr with finished = false, and the next call tries it again.
    Template* Next(const Template* previous, bool& finished);
    Template* Peek(const Template* previous) const;        // what Next would return, without advancing
    void ConsumePeeked();
    bool HasRemainingPrefab() const;
    bool IsExhausted() const { return !forceLooping && !HasRemainingPrefab(); }

    bool waited = false;                                  // its next template was refused once already
private:
    int Count() const;
    int NextIndex() const;                                // the index of the next item with a template, or -1
    int _pointer = 0;
};

// What the developer overlays show of the mixed pool.
struct RhythmPoolDebugInfo {
    int totalEntries = 0, totalWeight = 0, availableEntries = 0, availableWeight = 0, availableBreathers = 0, availableHard = 0;
    int availableBreatherWeight = 0, availableHardWeight = 0, availableNeutral = 0, availableNeutralWeight = 0;
    int difficultyBlockedEntries = 0, rhythmBlockedEntries = 0;
    int forcedBreatherDifficultyBypassEntries = 0, forcedBreatherDifficultyBypassWeight = 0;
    bool forceBreather = false, avoidBreatherRepeat = false;
    std::string lastSpawnedName;
};

class SegmentSequenceController {
public:
    explicit SegmentSequenceController(std::vector<Ref<Template>> basePool = {}, std::optional<SeededRandom> random = {});

    void PushPriority(SegmentSequenceSO* sequence);       // the sequence that was pushed last plays first
    void EnqueueStartup(SegmentSequenceSO* sequence);
    void AddLooping(SegmentSequenceSO* sequence);
    void SetMixedPoolFromConfig(const SharedSegmentPoolSO* pool);
    void ClearAll();                                      // clears everything but the rhythm settings and the base pool

    Template* TryGetNext();                               // returns nullptr if nothing fits now: then the caller places an empty segment
    bool LastComesOnce() const { return _lastComesOnce; }
    void NotifySegmentSpawned(Template* prefab) { if (prefab) AcceptPrefab(prefab); }   // for segments that were placed without being chosen here
    void AcceptPrefab(Template* prefab);

    bool HasPriority() const { return !_priority.empty(); }
    bool HasStartupRemaining() const { return !_startupQueue.empty(); }
    bool HasActive() const { return HasPriority() || HasStartupRemaining() || !_looping.empty(); }
    bool IsContentExhausted() const;
    int ConsecutiveHard() const { return _consecutiveHard; }
    int SegmentsSinceBreather() const { return _segmentsSinceBreather; }
    int LastSegmentsBeforeBreather() const { return _lastSegmentsBeforeBreather; }
    int RhythmMaxConsecutiveHard() const { return _maxConsecutiveHard; }
    int RhythmBreatherInterval() const { return _breatherInterval; }
    int RhythmHardTierThreshold() const { return _hardTierThreshold; }
    bool IgnoreDifficultyForForcedBreathers() const { return _ignoreDifficultyForForcedBreathers; }
    int MixedPoolCount() const { return int(_mixedPool.size()); }
    static bool IsBreatherPrefab(const Template* prefab);

    // ---- for the developer overlays ----
    bool IsBreatherForced() const { return CurrentReason() != BreatherReason::None; }
    int SegmentsUntilBreatherByInterval() const;          // INT_MAX without a limit
    int HardSegmentsUntilBreather() const;
    int SegmentsUntilForcedBreather() const;
    bool IsForcedBreatherDifficultyBypassActive() const { return IsBreatherForced() && _ignoreDifficultyForForcedBreathers; }
    static std::string GetBreatherReasonLabel(BreatherReason reason);
    std::string LastBreatherReasonLabel() const { return GetBreatherReasonLabel(_lastBreatherReason); }
    std::string PendingBreatherReasonLabel() const { return GetBreatherReasonLabel(CurrentReason()); }
    std::string NextBreatherTriggerLabel() const;
    std::string LastSpawnedName() const;
    RhythmPoolDebugInfo GetDebugInfo(float difficulty) const;

private:
    struct MixedPoolItem {                                // holds a template or a sequence
        Ref<Template> segmentPrefab;
        std::optional<RuntimeSequence> sequence;
        bool once = false;                                // the template is taken out after its first use
        int weight = 1;                                   // at least 1
        float minDifficulty = 0, maxDifficulty = 3;
        Ref<SegmentTagSO> tag;
        int placedAt = 0;                                 // the number of the segment that last was this template, counted from 1
        bool IsBreather() const;
        bool IsHard(int threshold) const;
        bool HasContent() const { return sequence ? !sequence->IsExhausted() : bool(segmentPrefab); }
        bool InWindow(float difficulty) const { return minDifficulty <= difficulty && difficulty <= maxDifficulty; }
    };
    struct PickRule {                                     // which entries of the mixed pool may be picked now
        float difficulty;
        bool forced, avoidRepeat;
        int apart;                                        // so many others come before a segment comes again
        bool onlyKnown = false;                           // nothing that is new to the run
    };

    BreatherReason CurrentReason() const;
    Template* PlayInOrder(RuntimeSequence& sequence, bool& finished);
    Template* PlayLooping();
    PickRule RuleNow(float difficulty) const;
    Template* PickFromMixedPool();
    Template* PickFromBasePool();
    bool IsEligible(const MixedPoolItem& item, const PickRule& rule) const;
    int EligibleWeight(const PickRule& rule) const;
    bool KeepsNewOnes(PickRule rule) const;
    Template* TakeFrom(MixedPoolItem& item, bool mayRepeat);
    int Roll(int below);
    static float CurrentDifficulty();

    std::optional<SeededRandom> _random;
    std::vector<Ref<Template>> _basePool;
    std::vector<RuntimeSequence> _startupQueue, _looping, _priority;   // _priority is a stack with its top at the back
    std::vector<MixedPoolItem> _mixedPool;
    int _consecutiveHard = 0, _segmentsSinceBreather = 0, _lastSegmentsBeforeBreather = 0;
    int _maxConsecutiveHard = 3, _breatherInterval = 5, _hardTierThreshold = 2;
    bool _ignoreDifficultyForForcedBreathers = true, _lastWasBreather = false;
    BreatherReason _lastBreatherReason = BreatherReason::None;
    Ref<Template> _lastSpawned;
    bool _lastComesOnce = false;                          // the last one that was chosen comes once at most in this run
    int _repeatInterval = 0, _newInterval = 0;
    int _placed = 0, _newestPlacedAt = 0;                 // numbers of the last segment, and of the last one that was new to the run
    size_t _loopingIndex = 0;
};
