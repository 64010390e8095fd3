#include "game/level/SegmentSequenceController.h"
#include "engine/base/format.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSequencesSO.h"
#include "game/level/SegmentTagSO.h"
#include <climits>

namespace {
constexpr int BasePoolDraws = 8, MixedPoolRolls = 10;     // random tries before the first entry that fits is taken
constexpr int FewestKnown = 8;                            // with fewer to choose from, known segments would come in the same order again

const SegmentTagSO* TagOf(const Template* prefab) {
    auto segment = prefab ? prefab->Get<LevelSegment>() : nullptr;
    return segment ? segment->segmentTag.get() : nullptr;
}
}

// ---- one play-through of a sequence ----

int RuntimeSequence::Count() const { return source ? int(source->items.size()) : 0; }

Template* RuntimeSequence::Next(const Template* previous, bool& finished) {
    finished = false;
    for (int step = 0, count = Count(); step < count; step++) {
        if (_pointer >= count) {
            if (!forceLooping) break;
            _pointer = 0;
        }
        Template* next = source->items[size_t(_pointer)].segmentPrefab.get();
        if (next && !LevelSegment::CanFollow(previous, next)) return nullptr;
        _pointer++;
        if (!next) continue;
        finished = !forceLooping && _pointer == count;
        return next;
    }
    finished = !forceLooping || Count() == 0;
    return nullptr;
}

int RuntimeSequence::NextIndex() const {
    int count = Count(), end = forceLooping ? _pointer + count : count;
    for (int i = _pointer; i < end; i++) if (source->items[size_t(i % count)].segmentPrefab) return i % count;
    return -1;
}

Template* RuntimeSequence::Peek(const Template* previous) const {
    int index = NextIndex();
    Template* next = index < 0 ? nullptr : source->items[size_t(index)].segmentPrefab.get();
    return LevelSegment::CanFollow(previous, next) ? next : nullptr;
}

void RuntimeSequence::ConsumePeeked() {
    if (int index = NextIndex(); index >= 0) _pointer = index + 1;
}

bool RuntimeSequence::HasRemainingPrefab() const {
    for (int i = _pointer; i < Count(); i++) if (source->items[size_t(i)].segmentPrefab) return true;
    return false;
}

// ---- content ----

SegmentSequenceController::SegmentSequenceController(std::vector<Ref<Template>> basePool, std::optional<SeededRandom> random)
    : _random(std::move(random)), _basePool(std::move(basePool)) {}

void SegmentSequenceController::PushPriority(SegmentSequenceSO* sequence) { if (sequence) _priority.emplace_back(sequence); }
void SegmentSequenceController::EnqueueStartup(SegmentSequenceSO* sequence) { if (sequence) _startupQueue.emplace_back(sequence); }
void SegmentSequenceController::AddLooping(SegmentSequenceSO* sequence) { if (sequence) _looping.emplace_back(sequence, true); }

void SegmentSequenceController::SetMixedPoolFromConfig(const SharedSegmentPoolSO* pool) {
    _mixedPool.clear();
    if (!pool) return;
    _maxConsecutiveHard = pool->maxConsecutiveHard;
    _breatherInterval = pool->breatherInterval;
    _hardTierThreshold = pool->hardTierThreshold;
    _repeatInterval = pool->repeatInterval;
    _newInterval = pool->newInterval;
    _ignoreDifficultyForForcedBreathers = pool->ignoreDifficultyForForcedBreathers;
    for (auto& entry : pool->weightedPool) {
        MixedPoolItem item;
        item.weight = std::max(1, entry.weight);
        item.once = entry.once;
        if (auto* prefab = dynamic_cast<Template*>(entry.item.get())) {
            item.segmentPrefab = prefab;
            if (auto segment = prefab->Get<LevelSegment>()) {
                item.tag = segment->segmentTag;
                item.minDifficulty = segment->minDifficulty;
                item.maxDifficulty = segment->maxDifficulty;
            }
        } else if (auto* sequence = dynamic_cast<SegmentSequenceSO*>(entry.item.get())) {
            item.sequence.emplace(sequence);
        } else continue;
        _mixedPool.push_back(std::move(item));
    }
}

void SegmentSequenceController::ClearAll() {
    _priority.clear();
    _startupQueue.clear();
    _looping.clear();
    _mixedPool.clear();
    _lastSpawned = nullptr;
    _lastWasBreather = false;
    _loopingIndex = 0;
    _consecutiveHard = _segmentsSinceBreather = _lastSegmentsBeforeBreather = 0;
    _placed = _newestPlacedAt = 0;
    _lastBreatherReason = BreatherReason::None;
}

bool SegmentSequenceController::IsContentExhausted() const {
    if (!_startupQueue.empty() || !_looping.empty() || !_basePool.empty()) return false;
    for (auto& item : _mixedPool) if (item.HasContent()) return false;
    return true;
}

// ---- the next segment ----

Template* SegmentSequenceController::TryGetNext() {
    Template* next = nullptr;
    _lastComesOnce = false;
    bool finished = false;
    if (!_priority.empty()) {
        next = PlayInOrder(_priority.back(), finished);
        if (finished) _priority.pop_back();
        if (!next && (!finished || !_priority.empty())) return nullptr;
    }
    while (!next && !_startupQueue.empty()) {
        next = PlayInOrder(_startupQueue.front(), finished);
        if (finished) _startupQueue.erase(_startupQueue.begin());
        if (!next && !finished) return nullptr;
    }
    if (!next) next = PlayLooping();
    if (!next) next = PickFromMixedPool();
    if (!next) next = PickFromBasePool();
    if (next) AcceptPrefab(next);
    return next;
}

// A template that may not follow the last segment waits for an empty one in between. If it may not follow that
// either, it is placed anyway, or the level would never go on.
Template* SegmentSequenceController::PlayInOrder(RuntimeSequence& sequence, bool& finished) {
    Template* next = sequence.Next(_lastSpawned.get(), finished);
    if (!next && !finished && sequence.waited) {
        next = sequence.Next(nullptr, finished);
        Logger::LogError(Format("[SegmentSequenceController] '{0}' may not follow '{1}', which fills the gap before it. It follows all the same.",
                                next->name, LastSpawnedName()), Tags::Level);
    }
    sequence.waited = !next && !finished;
    return next;
}

Template* SegmentSequenceController::PlayLooping() {
    Template* next = nullptr;
    for (size_t tries = 0; !next && tries < _looping.size(); tries++) {
        bool finished;
        next = _looping[_loopingIndex].Next(_lastSpawned.get(), finished);
        _loopingIndex = (_loopingIndex + 1) % _looping.size();
    }
    return next;
}

// If the distance between two visits and the rhythm exclude all entries, they are relaxed.
SegmentSequenceController::PickRule SegmentSequenceController::RuleNow(float difficulty) const {
    PickRule rule{difficulty, IsBreatherForced(), _lastWasBreather, _repeatInterval};
    auto nothingFits = [&] { return EligibleWeight(rule) <= 0; };
    while (rule.apart > 0 && nothingFits()) rule.apart /= 2;
    if (nothingFits()) {
        if (rule.forced) rule.forced = false;
        else rule.avoidRepeat = false;
    }
    rule.onlyKnown = KeepsNewOnes(rule);
    return rule;
}

Template* SegmentSequenceController::PickFromMixedPool() {
    if (_mixedPool.empty()) return nullptr;
    const PickRule rule = RuleNow(CurrentDifficulty());
    if (IsBreatherForced())
        Note("", "[Rhythm] Forcing breather (hard={0}, since breather={1}, diff={2:F2})", _consecutiveHard, _segmentsSinceBreather, rule.difficulty);
    const int total = EligibleWeight(rule);
    if (total <= 0) return nullptr;

    for (int roll = 0; roll < MixedPoolRolls; roll++) {
        int rest = Roll(total);
        for (auto& item : _mixedPool) {
            if (!IsEligible(item, rule) || (rest -= item.weight) >= 0) continue;
            if (Template* next = TakeFrom(item, false)) return next;
            break;
        }
    }
    for (auto& item : _mixedPool) {
        if (!IsEligible(item, rule)) continue;
        if (Template* next = TakeFrom(item, true)) return next;
    }
    return nullptr;
}

bool SegmentSequenceController::IsEligible(const MixedPoolItem& item, const PickRule& rule) const {
    if (!item.HasContent()) return false;
    if (item.placedAt == 0 ? rule.onlyKnown : _placed - item.placedAt < rule.apart) return false;
    bool breather = item.IsBreather();
    if (rule.forced ? !breather : rule.avoidRepeat && breather) return false;
    return item.InWindow(rule.difficulty) || (rule.forced && _ignoreDifficultyForForcedBreathers);
}

int SegmentSequenceController::EligibleWeight(const PickRule& rule) const {
    int total = 0;
    for (auto& item : _mixedPool) if (IsEligible(item, rule)) total += item.weight;
    return total;
}

// Whether segments that are new to the run are left for later, as the last one came a short while ago.
bool SegmentSequenceController::KeepsNewOnes(PickRule rule) const {
    if (_placed - _newestPlacedAt >= _newInterval - 1) return false;
    rule.onlyKnown = true;
    return std::ranges::count_if(_mixedPool, [&](auto& item) { return IsEligible(item, rule); }) >= FewestKnown;
}

Template* SegmentSequenceController::TakeFrom(MixedPoolItem& item, bool mayRepeat) {
    if (item.sequence) {
        Template* next = item.sequence->Peek(_lastSpawned.get());
        if (next) item.sequence->ConsumePeeked();
        return next;
    }
    bool repeats = item.segmentPrefab == _lastSpawned && _mixedPool.size() > 1;
    if ((repeats && !mayRepeat) || !LevelSegment::CanFollow(_lastSpawned.get(), item.segmentPrefab.get())) return nullptr;
    Template* next = item.segmentPrefab.get();
    _lastComesOnce = item.once;
    if (item.once) item.segmentPrefab = nullptr;
    return next;
}

Template* SegmentSequenceController::PickFromBasePool() {
    if (_basePool.empty()) return nullptr;
    for (int i = 0; i < BasePoolDraws; i++) {
        Template* next = _basePool[size_t(Roll(int(_basePool.size())))].get();
        if (LevelSegment::CanFollow(_lastSpawned.get(), next)) return next;
    }
    for (auto& next : _basePool) if (LevelSegment::CanFollow(_lastSpawned.get(), next.get())) return next.get();
    return nullptr;
}

int SegmentSequenceController::Roll(int below) { return _random ? _random->Next(below) : Random::Range(0, below); }

float SegmentSequenceController::CurrentDifficulty() {
    auto* difficulty = GameDifficultyManager::Instance.get();
    return difficulty ? difficulty->CurrentDifficulty() : 0;
}

// ---- the rhythm ----

void SegmentSequenceController::AcceptPrefab(Template* prefab) {
    _lastSpawned = prefab;
    if (!prefab) return;
    _placed++;
    for (auto& item : _mixedPool) {
        if (item.segmentPrefab != prefab) continue;
        if (item.placedAt == 0) _newestPlacedAt = _placed;
        item.placedAt = _placed;
    }
    const SegmentTagSO* tag = TagOf(prefab);
    _segmentsSinceBreather++;
    _lastWasBreather = IsBreatherPrefab(prefab);
    if (_lastWasBreather) {
        _lastSegmentsBeforeBreather = _segmentsSinceBreather - 1;
        _lastBreatherReason = CurrentReason();
        _segmentsSinceBreather = _consecutiveHard = 0;
    } else {
        _consecutiveHard = tag && tag->difficultyTier >= _hardTierThreshold ? _consecutiveHard + 1 : 0;
    }
}

BreatherReason SegmentSequenceController::CurrentReason() const {
    bool interval = _breatherInterval > 0 && _segmentsSinceBreather >= _breatherInterval;
    bool hard = _maxConsecutiveHard > 0 && _consecutiveHard >= _maxConsecutiveHard;
    if (interval) return hard ? BreatherReason::Both : BreatherReason::BreatherInterval;
    return hard ? BreatherReason::MaxConsecutiveHard : BreatherReason::None;
}

bool SegmentSequenceController::IsBreatherPrefab(const Template* prefab) {
    const SegmentTagSO* tag = TagOf(prefab);
    return tag && tag->IsBreather();
}

bool SegmentSequenceController::MixedPoolItem::IsBreather() const { return tag && tag->IsBreather(); }
bool SegmentSequenceController::MixedPoolItem::IsHard(int threshold) const { return tag && tag->difficultyTier >= threshold; }

// ---- for the developer overlays ----

int SegmentSequenceController::SegmentsUntilBreatherByInterval() const {
    return _breatherInterval <= 0 ? INT_MAX : std::max(0, _breatherInterval - _segmentsSinceBreather);
}
int SegmentSequenceController::HardSegmentsUntilBreather() const {
    return _maxConsecutiveHard <= 0 ? INT_MAX : std::max(0, _maxConsecutiveHard - _consecutiveHard);
}
int SegmentSequenceController::SegmentsUntilForcedBreather() const { return std::min(SegmentsUntilBreatherByInterval(), HardSegmentsUntilBreather()); }

std::string SegmentSequenceController::GetBreatherReasonLabel(BreatherReason reason) {
    switch (reason) {
        case BreatherReason::BreatherInterval: return "interwał restu";
        case BreatherReason::MaxConsecutiveHard: return "limit hardów z rzędu";
        case BreatherReason::Both: return "interwał + limit hardów";
        default: return "naturalny rest / brak wymuszenia";
    }
}

std::string SegmentSequenceController::NextBreatherTriggerLabel() const {
    if (IsBreatherForced()) return PendingBreatherReasonLabel();
    int interval = SegmentsUntilBreatherByInterval(), hard = HardSegmentsUntilBreather();
    if (interval == hard) return interval == INT_MAX ? "brak limitu" : "interwał + limit trudnych";
    return interval < hard ? "interwał restu" : "limit trudnych segmentów";
}

std::string SegmentSequenceController::LastSpawnedName() const { return _lastSpawned ? _lastSpawned->name : "<none>"; }

RhythmPoolDebugInfo SegmentSequenceController::GetDebugInfo(float difficulty) const {
    RhythmPoolDebugInfo info{.totalEntries = MixedPoolCount(), .forceBreather = IsBreatherForced(), .avoidBreatherRepeat = _lastWasBreather,
                             .lastSpawnedName = LastSpawnedName()};
    const PickRule rule = RuleNow(difficulty);
    for (auto& item : _mixedPool) {
        bool breather = item.IsBreather(), inWindow = item.InWindow(difficulty);
        bool bypass = rule.forced && breather && _ignoreDifficultyForForcedBreathers;
        info.totalWeight += item.weight;
        if (!inWindow && !bypass) { info.difficultyBlockedEntries++; continue; }
        if (!IsEligible(item, rule)) { info.rhythmBlockedEntries++; continue; }
        if (!inWindow) { info.forcedBreatherDifficultyBypassEntries++; info.forcedBreatherDifficultyBypassWeight += item.weight; }
        info.availableEntries++;
        info.availableWeight += item.weight;
        if (breather) { info.availableBreathers++; info.availableBreatherWeight += item.weight; }
        else if (item.IsHard(_hardTierThreshold)) { info.availableHard++; info.availableHardWeight += item.weight; }
        else { info.availableNeutral++; info.availableNeutralWeight += item.weight; }
    }
    return info;
}
