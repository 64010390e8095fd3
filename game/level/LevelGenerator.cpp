#include "game/level/LevelGenerator.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/draw/material.h"
#include "game/core/ICameraService.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/MusicTrackSO.h"
#include "game/core/Note.h"
#include "game/core/PoolManager.h"
#include "game/core/ServiceLocator.h"
#include "game/core/ViewEdges.h"
#include "game/core/calls.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSegmentSpawner.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"

namespace {
constexpr int MaxSpawnIterations = 30;                    // segments placed in one go
constexpr float DefaultSegmentLength = 20;                // for templates without a LevelSegment
constexpr float DefaultAheadDistance = 60, DefaultSpawnYOffset = -7.5f;
constexpr float BehindViewMargin = 1;                     // units that the oldest segment must be out of view before maxActiveSegments removes it
constexpr size_t UsualSegmentCount = 16;
constexpr double GroundPatternLength = 10240;             // the ground's textures continue across segments, and repeat within this length

void Report(const std::string& message) { Logger::LogError("[LevelGenerator] " + message, Tags::LevelGenerator); }
}

// ---- for the run, level by level ----

void LevelGenerator::Initialize(LevelGeneratorConfigSO* generatorConfig, LevelConfigSO* levelConfig, std::optional<int> randomSeed) {
    _config = generatorConfig;
    _levelConfig = levelConfig;
    if (!_config || !_levelConfig) {
        Report(_config ? "LevelConfigSO not provided!" : "LevelGeneratorConfigSO not provided!");
        return SetEnabled(false);
    }
    auto* run = IRun::Current();
    if (!randomSeed && run) randomSeed = run->RandomSeed;
    _sequenceController.emplace(std::vector<Ref<Template>>(), SeededRandom(randomSeed ? *randomSeed : Random::NewSeed()));
    _maxActiveSegmentsRuntime = _config->maxActiveSegments;
    _freezeScrolling = false;
    PutParentBack();
    LoadContent();
    if (auto* difficulty = GameDifficultyManager::Instance.get()) difficulty->ApplyProfile(_levelConfig->difficultyProfile.get());
    if (_levelConfig->levelMusic) PlayMusic(_levelConfig->levelMusic.get());
    if (!_levelConfig->EmptySegmentPrefab()) Report("EmptySegmentPrefab is null!");
    Note(Tags::LevelGenerator, "[LevelGenerator] Initialized with config: {0}, level: {1}", _config->name, _levelConfig->name);
}

void LevelGenerator::ResetLevel() {
    Note(Tags::LevelGenerator, "[LevelGenerator] Reset.");
    while (!_spawnedSegments.empty()) Remove(_spawnedSegments.size() - 1);
    PutParentBack();
    if (_sequenceController) _sequenceController->ClearAll();
    LoadContent();
    CoverAhead();
}

void LevelGenerator::LoadContent() {
    _emptyOnlyAfterEnding = false;
    _lastSpawnedEndWorldX = 0;
    if (!_sequenceController || !_levelConfig) return;
    for (auto& sequence : _levelConfig->StartupSequences()) _sequenceController->EnqueueStartup(sequence.get());
    auto* shared = _levelConfig->SharedPool();
    _sequenceController->SetMixedPoolFromConfig(shared);

    // Puts one of each segment into its pool, with Awake done, so that none is built while the player runs.
    auto* pools = PoolManager::Instance.get();
    if (!pools || !shared) return;
    for (Template* segment : shared->AllSegments()) {
        if (pools->GetAvailableCount(segment)) continue;
        GameObject* instance = pools->Get(segment);
        if (auto piece = instance->GetComponent<LevelSegment>()) piece->SpawnPlatforms();
        pools->Return(segment, instance);
    }
}

void LevelGenerator::PutParentBack() {
    if (!_segmentsParent) _segmentsParent = new GameObject("SegmentsParent", gameObject);
    _segmentsParent->SetPosition({});
    _parentScrollOffset = 0;
}

void LevelGenerator::TriggerEndingSequences() {
    if (!_levelConfig || !_levelConfig->sequences) return;
    auto& endings = _levelConfig->EndingSequences();
    if (_sequenceController) for (size_t i = endings.size(); i-- > 0;) _sequenceController->PushPriority(endings[i].get());
    _emptyOnlyAfterEnding = true;
}

void LevelGenerator::TrimSegmentsAheadOfPlayer(int keepAhead) {
    auto* run = IRun::Current();
    IPlayerController* player = run ? run->GetPlayer() : nullptr;
    size_t count = _spawnedSegments.size();
    if (!player || count <= 1)
        return Logger::LogWarning(Format("[LevelGenerator] TrimAhead: skipped (player={0}, segments={1})", player != nullptr, count), Tags::LevelGenerator);

    float x = player->SceneObject()->Position().x;
    size_t current = 0;
    while (current < count && !_spawnedSegments[current].Holds(x)) current++;
    if (current == count) {                               // between two segments: the one before
        current = 0;
        while (current < count && _spawnedSegments[current].StartX() <= x) current++;
        if (current > 0) current--;
    }
    size_t keep = current + 1 + size_t(std::max(0, keepAhead));
    if (keep >= count) return;
    while (_spawnedSegments.size() > keep) Remove(_spawnedSegments.size() - 1);
    _lastSpawnedEndWorldX = _spawnedSegments.back().endX;
    Note(Tags::LevelGenerator, "[LevelGenerator] TrimAhead: removed {0} ahead, remaining={1}", count - keep, keep);
}

void LevelGenerator::SkipAhead(float distance) {
    MoveBy(distance);
    ForceForwardCoverage();
}

void LevelGenerator::ForceForwardCoverage() {
    RefreshView();
    CoverAhead();
}

// ---- the frame ----

void LevelGenerator::Awake() {
    Instance = this;
    _spawnedSegments.reserve(UsualSegmentCount);
}

void LevelGenerator::OnEnable() {
    if (auto* cameras = ServiceLocator::Get<ICameraService>()) _heard.Add(cameras->OnGameplayCameraChanged, this, &LevelGenerator::UseCamera);
    UseCamera(RunCamera());
    RefreshView();
}

void LevelGenerator::Start() {
    CoverAhead();
    if (_config && _levelConfig) StartRoutine(FillPools(StockOf(*_levelConfig, _config->stock)));
}

void LevelGenerator::Update() {
    auto* run = IRun::Current();
    if (!run || !run->ShouldSimulateWorld() || !_config) return;
    RefreshView();
    if (!_freezeScrolling) Scroll();
    CoverAhead();
    if (!_freezeScrolling) DespawnBehind();
}

void LevelGenerator::UseCamera(Camera* announced) { _camera = announced ? announced : Camera::Main(); }

void LevelGenerator::RefreshView() {
    if (!_camera) UseCamera(RunCamera());
    if (!_camera) return;
    _cameraX = _camera->gameObject->Position().x;
    _aheadDistance = EffectiveAheadDistance();
}

float LevelGenerator::EffectiveAheadDistance() const {
    if (!_config) return DefaultAheadDistance;
    if (!_config->useDynamicAhead || !_camera) return _config->spawnAheadDistance;
    if (!_camera->orthographic) return std::max(_config->spawnAheadDistance, _config->minSpawnAheadDistance);
    return std::max(_config->minSpawnAheadDistance, 2 * _camera->orthographicSize * _camera->Aspect() * _config->prebufferScreens);
}

void LevelGenerator::Scroll() {
    MoveBy(WorldStep());
}

void LevelGenerator::MoveBy(float distance) {
    _parentScrollOffset += distance;
    if (_segmentsParent) _segmentsParent->SetLocalPosition(-_parentScrollOffset, 0, 0);
    Shader::Global().SetFloat("_GroundWay", float(std::fmod(_parentScrollOffset, GroundPatternLength)));
    for (auto& data : _spawnedSegments) data.endX -= distance;
}

void LevelGenerator::CoverAhead() {
    for (int i = 0; i < MaxSpawnIterations && NeedsSegment(); i++) {
        size_t before = _spawnedSegments.size();
        SpawnSegment();
        if (_spawnedSegments.size() == before) return;
    }
}

bool LevelGenerator::NeedsSegment() const {
    if (!_camera) return false;
    if (_sequenceController && _sequenceController->HasPriority()) return true;   // it is placed at once, as a rest of it would come after the ending
    return _spawnedSegments.empty() || _spawnedSegments.back().endX < _cameraX + _aheadDistance;
}

void LevelGenerator::DespawnBehind() {
    if (!_camera) return;
    float far = _cameraX - _config->despawnDistanceBehindCamera, outOfView = ViewLeftEdge(*_camera) - BehindViewMargin;
    while (!_spawnedSegments.empty()) {
        float endX = _spawnedSegments.front().endX;
        bool tooMany = _maxActiveSegmentsRuntime > 0 && SpawnedSegmentCount() > _maxActiveSegmentsRuntime;
        if (endX >= far && !(tooMany && endX < outOfView)) return;
        Remove(0);
    }
}

// ---- placing and taking down ----

void LevelGenerator::SpawnSegment() {
    bool ending = AreEndingSequencesActive();
    if (_emptyOnlyAfterEnding && !ending) return PlaceEmptySegment();
    Template* next = _sequenceController ? _sequenceController->TryGetNext() : nullptr;
    if (ending) {
        Note(Tags::LevelGenerator, "[LevelGenerator] SpawnSegment ending mode: TryGetNext={0}, prefab={1}, HasPriority={2}", next != nullptr,
             next ? next->name : "null", AreEndingSequencesActive());
    }
    if (!next && _sequenceController && !_sequenceController->HasPriority() && !_emptyOnlyAfterEnding && _sequenceController->IsContentExhausted()) {
        Note(Tags::LevelGenerator, "[LevelGenerator] Content exhausted — auto-triggering ending sequences.");
        TriggerEndingSequences();
        OnContentExhausted();
        ending = AreEndingSequencesActive();
        if (ending) next = _sequenceController->TryGetNext();
    }
    if (next && !next->Get<LevelSegment>()) {
        Report("Prefab '" + next->name + "' does not have LevelSegment component! Skipping.");
        next = nullptr;
    }
    if (!next) return PlaceEmptySegment();
    Place(next, ending);
    if (!GameplayModifierManager::Active(GameplayModifierType::DoubleSegments) || _sequenceController->LastComesOnce()) return;
    if (!LevelSegment::CanFollow(next, next)) PlaceEmptySegment();
    Place(next, ending);
}

void LevelGenerator::PlaceEmptySegment() {
    Template* empty = _levelConfig ? _levelConfig->EmptySegmentPrefab() : nullptr;
    if (!empty) return Report("EmptySegmentPrefab is null!");
    if (_spawningEmptyFallback) return Report("Prevented recursive empty segment fallback.");
    _spawningEmptyFallback = true;
    if (_sequenceController) _sequenceController->NotifySegmentSpawned(empty);
    Place(empty, false);
    _spawningEmptyFallback = false;
}

void LevelGenerator::Place(Template* prefab, bool ending) {
    auto* pool = PoolManager::Instance.get();
    if (!pool) return Report("PoolManager.Instance is null!");
    GameObject* instance = pool->Get(prefab, _segmentsParent.get());
    if (!instance) return;

    // Its start goes where the last one ended, in height as well.
    auto segment = instance->GetComponent<LevelSegment>();
    Vec3 place = NextStart() - (segment ? segment->GetStartPosition() - instance->Position() : Vec3());
    instance->SetLocalPosition(place.x + _parentScrollOffset, place.y, place.z);
    instance->SetLocalRotation({});
    const LevelConfigSO* level = _levelConfig.get();
    if (segment && segment->Spawner()) {
        segment->Spawner()->categoryChances = categoryChances;
        segment->Spawner()->themeProfile = level ? level->spawnThemeProfile : nullptr;
    }
    auto initialize = [&] { segment->Initialize(level ? level->segmentTheme.get() : nullptr); };
    if (segment) Guard("LevelSegment", initialize);       // if this throws, the segment still has its ground

    _lastSpawnedEndWorldX = segment ? segment->GetEndPosition().x : place.x + DefaultSegmentLength;
    _spawnedSegments.push_back({instance, segment, prefab, _lastSpawnedEndWorldX});
    bool before = std::exchange(IsSpawningEndingSegment, IsSpawningEndingSegment || ending);
    OnSegmentSpawned(instance);
    IsSpawningEndingSegment = before;
}

Vec3 LevelGenerator::NextStart() const {
    if (!_spawnedSegments.empty()) {
        auto& last = _spawnedSegments.back();
        return last.segment ? last.segment->GetEndPosition() : last.instance->Position() + Vec3{DefaultSegmentLength, 0};
    }
    auto* run = IRun::Current();
    return {run ? run->PlayerTargetX : 0, _config ? _config->spawnYOffset : DefaultSpawnYOffset};
}

void LevelGenerator::Remove(size_t index) {
    SegmentData data = _spawnedSegments[index];
    _spawnedSegments.erase(_spawnedSegments.begin() + long(index));
    auto* pool = PoolManager::Instance.get();
    GameObject* instance = data.instance.get();
    if (!pool || !instance) return Report("PoolManager or segment is null!");
    pool->Return(data.prefab.get(), instance);            // a full pool destroys it, but the pointer is valid until the end of the frame
    OnSegmentRemoved(instance);
    Note(Tags::LevelGenerator, "[LevelGenerator] Despawned: {0}", instance->name);
}

// ---- what is there ----

float LevelGenerator::SegmentData::StartX() const { return segment ? segment->GetStartPosition().x : endX; }

LevelSegment* LevelGenerator::GetSegmentForPosition(Vec3 worldPosition) const {
    LevelSegment* best = nullptr;
    float least = std::numeric_limits<float>::max(), x = worldPosition.x;
    for (auto& data : _spawnedSegments) {
        if (!data.segment) continue;
        if (data.Holds(x)) return data.segment.get();
        float distance = std::min(std::abs(data.StartX() - x), std::abs(data.endX - x));
        if (distance < least) { least = distance; best = data.segment.get(); }
    }
    return best;
}

float LevelGenerator::LowestGround(float fromX, float toX) const {
    float lowest = Infinity;
    for (auto& s : _spawnedSegments)
        if (s.segment && s.StartX() < toX && s.endX > fromX)
            lowest = std::min(lowest, s.segment->LowestFootingY(std::max(fromX, s.StartX()), std::min(toX, s.endX)));
    return lowest;
}

const std::string& LevelGenerator::GetPrefabName(const GameObject* instance) const {
    for (auto& data : _spawnedSegments) if (data.instance == instance) return data.prefab->name;
    return instance->name;
}

COMPONENT(LevelGenerator)
void LevelGenerator::Describe(Fields& f) {
    SHOW(_lastSpawnedEndWorldX, _freezeScrolling, _emptyOnlyAfterEnding, _maxActiveSegmentsRuntime, _cameraX, _aheadDistance);
}
