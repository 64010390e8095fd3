#include "game/level/LevelSegment.h"
#include "engine/physics/collider.h"
#include "game/core/Logger.h"
#include "game/core/PoolManager.h"
#include "game/level/LevelSegmentGizmoSettings.h"
#include "game/level/LevelSegmentSpawner.h"
#include "game/level/PlatformBase.h"
#include "game/level/SegmentGroundMesh.h"
#include "game/level/SegmentTagSO.h"
#include "game/level/SegmentThemeSO.h"
#include "game/level/SpriteCutController.h"

namespace {
constexpr const char* GroundContainerName = "[GroundColliders]";
constexpr float Sliver = 0.01f;                           // narrower ground gets no piece

bool Holds(const std::vector<Ref<SegmentTagSO>>& tags, const Ref<SegmentTagSO>& tag) {
    return tag && std::find(tags.begin(), tags.end(), tag) != tags.end();
}

void PutAway(GameObject* object) {
    if (!object) return;
    auto* pool = PoolManager::Instance.get();
    if (pool && pool->IsPooled(object) && object->ActiveInHierarchy()) pool->Return(object);
    else Destroy(object);                                 // the pool doesn't accept inactive objects
}
}

// ---- the life of a segment ----

void LevelSegment::Awake() {
    RemovePreviewObjects();
    _spawner = gameObject->GetOrAddComponent<LevelSegmentSpawner>();
    _spawner->Initialize(this);
    _spawner->OnObjectSpawned.Add(this, &LevelSegment::RelaySpawned);
    _spawner->OnObjectDespawned.Add(this, &LevelSegment::RelayDespawned);
    if (!GetComponentInChildren<SegmentGroundMesh>(true)) (new GameObject("GroundMesh", gameObject))->AddComponent<SegmentGroundMesh>();
}

void LevelSegment::OnEnable() { UpdateGroundCollider(); }

void LevelSegment::Initialize(const SegmentThemeSO* levelTheme) {
    _theme = levelTheme;
    UpdateGroundCollider();
    ApplyTheme();
    SpawnPlatforms();
    _spawner->SpawnAll();
    OnSegmentInitialized();
}

void LevelSegment::OnRecycled() {
    ClearSpawnedObjects();
    ClearPlatforms();
    for (auto& guest : _guests) if (guest && guest->Parent() == gameObject) PutAway(guest.get());
    _guests.clear();
}

void LevelSegment::ClearSpawnedObjects() { if (_spawner) _spawner->ClearSpawnedObjects(); }

void LevelSegment::Adopt(GameObject* guest) {
    guest->SetParent(gameObject);
    _guests.push_back(guest);
}

// Removes objects that only serve as a preview while a segment is authored.
void LevelSegment::RemovePreviewObjects() {
    std::vector<GameObject*> children(gameObject->Children().begin(), gameObject->Children().end());
    for (GameObject* child : children) {
        if (!child->name.starts_with("[Preview]")) continue;
        Logger::LogWarning("[LevelSegment] Destroying preview object '" + child->name + "' at runtime", Tags::Level);
        Destroy(child);
    }
}

// ---- its look ----

void LevelSegment::ApplyTheme() { if (_theme) _theme->ApplyToSegment(*this); }

void LevelSegment::RefreshThemeVisuals() {
    RefreshAllGroundComponents();
    ApplyTheme();
    SpawnPlatforms();
}

// ---- platforms ----

void LevelSegment::SpawnPlatforms() {
    ClearPlatforms();
    for (auto& platform : platforms) SpawnPlatform(platform);
}

GameObject* LevelSegment::SpawnPlatform(PlatformData& platform) {
    RemovePlatform(platform);
    const Template* prefab = platform.GetPrefab();
    if (!prefab) return nullptr;
    Vec3 position = platform.GetWorldPosition(*this);
    Quat rotation = platform.GetWorldRotation(*this);
    auto* pool = PoolManager::Instance.get();
    GameObject* instance = pool ? pool->Get(prefab, position, rotation, gameObject) : Instantiate(prefab, position, rotation, gameObject);
    platform.instance = instance;
    if (!instance) return nullptr;
    if (_theme) _theme->ApplyToPlatform(*instance, platform.config.get());
    FitPlatform(*instance, platform.GetEffectiveWidth());
    ForEachInChildren<SpriteCutController>(*instance, [](auto& cut) { cut.Apply(); });   // its picture may be another one now, or wider
    platform.ApplyRuntimeOverrides(instance);
    if (platform.movement) instance->GetOrAddComponent<ObjectMover>()->Initialize(*platform.movement);
    return instance;
}

void LevelSegment::ClearPlatforms() { for (auto& platform : platforms) RemovePlatform(platform); }

// Items on it are removed first: otherwise they would appear again with its next use.
void LevelSegment::RemovePlatform(PlatformData& platform) {
    GameObject* instance = std::exchange(platform.instance, nullptr).get();
    if (instance && _spawner) _spawner->ClearSpawnedObjects(*instance);
    PutAway(instance);
}

PlatformData& LevelSegment::AddPlatform(Vec2 localPosition, PlatformConfigSO* config) {
    PlatformData& platform = platforms.emplace_back();
    platform.localPosition = localPosition;
    platform.config = config;
    SpawnPlatform(platform);
    return platform;
}

void LevelSegment::UpdatePlatformConfig(int index, PlatformConfigSO* config) {
    if (index < 0 || index >= int(platforms.size())) return;
    PlatformData& platform = platforms[size_t(index)];
    platform.config = config;
    if (config) platform.followSlope.reset();
    platform.runtimeOverrides.reset();
    SpawnPlatform(platform);
}

void LevelSegment::UpdatePlatformWidth(int index, float width) {
    if (index < 0 || index >= int(platforms.size())) return;
    PlatformData& platform = platforms[size_t(index)];
    platform.widthOverride = width;
    if (platform.instance) SpawnPlatform(platform);
}

bool LevelSegment::RemovePlatformAt(int index) {
    if (index < 0 || index >= int(platforms.size())) return false;
    RemovePlatform(platforms[size_t(index)]);
    platforms.erase(platforms.begin() + index);
    return true;
}

// ---- geometry ----

float LevelSegment::GetLocalYAtX(float localX) const { return Lerp(startPoint.y, endPoint.y, InverseLerp(startPoint.x, endPoint.x, localX)); }
float LevelSegment::GetYAtX(float worldX) const { return gameObject->ToWorld({0, GetLocalYAtX(gameObject->ToLocal({worldX, 0}).x)}).y; }

Vec3 LevelSegment::PlaceInWorld(Vec2 local, bool relativeToGround) const {
    return gameObject->ToWorld({local.x, local.y + (relativeToGround ? GetLocalYAtX(local.x) : 0)});
}

float LevelSegment::SlopeAngle() const { return AngleOf(endPoint - startPoint); }

Bounds LevelSegment::CalculateBounds() const {
    Bounds bounds;
    bounds.Add(Vec3(startPoint, -0.05f));
    bounds.Add(Vec3(endPoint, 0.05f));
    if (Approximately(bounds.min.y, bounds.max.y)) { bounds.min.y -= 1; bounds.max.y += 1; }
    return bounds;
}

// ---- ground ----

void LevelSegment::GetSortedValidGaps(std::vector<GapData>& into) const {
    into.clear();
    for (auto& gap : gaps) if (gap.IsValid()) into.push_back(gap);
    std::sort(into.begin(), into.end(), [](auto& a, auto& b) { return a.Left() < b.Left(); });
}

// Gaps that overlap make one hole.
void LevelSegment::GetGroundPieces(std::vector<GroundPiece>& into) const {
    static std::vector<GapData> sorted;
    GetSortedValidGaps(sorted);
    into.clear();
    Vec2 cursor = startPoint;
    for (auto& gap : sorted) {
        bool mirrored = gap.startX > gap.endX;
        Vec2 left{Clamp(gap.Left(), startPoint.x, endPoint.x), mirrored ? gap.GetEndY(*this) : gap.GetStartY(*this)};
        Vec2 right{Clamp(gap.Right(), startPoint.x, endPoint.x), mirrored ? gap.GetStartY(*this) : gap.GetEndY(*this)};
        if (left.x > cursor.x + Sliver) into.push_back({cursor, left});
        if (right.x > cursor.x) cursor = right;
    }
    if (cursor.x < endPoint.x - Sliver) into.push_back({cursor, endPoint});
}

float LevelSegment::GetFootingY(float worldX) const {
    static std::vector<GroundPiece> pieces;
    GetGroundPieces(pieces);
    float x = gameObject->ToLocal({worldX, 0}).x, passed = Infinity;   // height of the last edge before x
    for (auto [left, right] : pieces) {
        if (x <= right.x) {
            float y = x < left.x ? std::min(passed, left.y) : Lerp(left.y, right.y, InverseLerp(left.x, right.x, x));
            return gameObject->ToWorld({0, y}).y;
        }
        passed = right.y;
    }
    return pieces.empty() ? GetYAtX(worldX) : gameObject->ToWorld({0, passed}).y;
}

float LevelSegment::LowestFootingY(float fromX, float toX) const {
    float lowest = std::min(GetFootingY(fromX), GetFootingY(toX));
    static std::vector<GroundPiece> pieces;
    GetGroundPieces(pieces);
    for (auto& piece : pieces)                            // a valley is lowest at an edge between its ends
        for (Vec2 edge : {piece.left, piece.right})
            if (Vec3 place = gameObject->ToWorld(edge); fromX < place.x && place.x < toX) lowest = std::min(lowest, place.y);
    return lowest;
}

// One collider for each piece. A reused segment keeps its colliders.
void LevelSegment::UpdateGroundCollider() {
    static std::vector<GroundPiece> pieces;
    static std::vector<PolygonCollider*> colliders;
    GetGroundPieces(pieces);

    GameObject* container = gameObject->FindChild(GroundContainerName);
    if (!container) {
        container = new GameObject(GroundContainerName, gameObject);
        container->layer = LayerIndex("Ground");
    }
    colliders.clear();
    container->GetComponents(colliders);
    while (colliders.size() > pieces.size()) { Destroy(colliders.back()); colliders.pop_back(); }

    for (size_t i = 0; i < pieces.size(); i++) {
        if (i == colliders.size()) colliders.push_back(container->AddComponent<PolygonCollider>());
        auto& paths = colliders[i]->paths;
        paths.resize(1);
        paths[0].resize(4);
        auto [left, right] = pieces[i];
        paths[0][0] = left;
        paths[0][1] = right;
        paths[0][2] = {right.x, right.y - groundColliderDepth};
        paths[0][3] = {left.x, left.y - groundColliderDepth};
    }
    _groundCollider = colliders.empty() ? nullptr : colliders.front();
}

void LevelSegment::RefreshAllGroundComponents() {
    UpdateGroundCollider();
    ForEachInChildren<SegmentGroundMesh>(*gameObject, [](auto& mesh) { mesh.GenerateMesh(); }, true);
}

bool LevelSegment::IsInGap(float localX) const {
    return std::any_of(gaps.begin(), gaps.end(), [&](auto& gap) { return gap.IsValid() && gap.ContainsX(localX); });
}

GapData& LevelSegment::AddGap(float startX, float endX) {
    gaps.push_back({startX, endX});
    RefreshAllGroundComponents();
    return gaps.back();
}

bool LevelSegment::RemoveGapAt(int index) {
    if (index < 0 || index >= int(gaps.size())) return false;
    gaps.erase(gaps.begin() + index);
    RefreshAllGroundComponents();
    return true;
}

void LevelSegment::ClearAllGaps() {
    gaps.clear();
    RefreshAllGroundComponents();
}

// ---- which segments may follow each other ----

bool LevelSegment::CanFollow(const LevelSegment* previous) const {
    return !previous || (!Holds(previous->cannotBeFollowedByTags, segmentTag) && !Holds(cannotFollowTags, previous->segmentTag));
}

bool LevelSegment::CanFollow(const Template* previous, const Template* candidate) {
    const LevelSegment* segment = candidate ? candidate->Get<LevelSegment>() : nullptr;
    return !segment || segment->CanFollow(previous ? previous->Get<LevelSegment>() : nullptr);
}

const std::string& LevelSegment::GroupTag() const {
    static const std::string none;
    return segmentTag ? segmentTag->name : none;
}

COMPONENT(LevelSegment)
void LevelSegment::Describe(Fields& f) {
    FIELDS(segmentTag, minDifficulty, maxDifficulty, cannotFollowTags, cannotBeFollowedByTags, startPoint, endPoint, groundColliderDepth, segmentTheme,
           gaps, platforms, spawnPoints);
    f["minDifficulty"].Range(0, 3);
    f["maxDifficulty"].Range(0, 3);
    f["groundColliderDepth"].Range(0.5f, 10);
}

// ---- gaps and platforms ----

float GapData::GetStartY(const LevelSegment& segment) const { return useCustomY ? startY : segment.GetLocalYAtX(startX); }
float GapData::GetEndY(const LevelSegment& segment) const { return useCustomY ? endY : segment.GetLocalYAtX(endX); }

float GapData::GetYAtX(float x, const LevelSegment& segment) const {
    return Lerp(GetStartY(segment), GetEndY(segment), InverseLerp(startX, endX, x));
}

Vec3 GapData::GetWorldCenter(const LevelSegment& segment) const {
    return segment.gameObject->ToWorld({CenterX(), (GetStartY(segment) + GetEndY(segment)) / 2});
}

void GapData::CopyYFromSegment(const LevelSegment& segment) {
    startY = segment.GetLocalYAtX(startX);
    endY = segment.GetLocalYAtX(endX);
}

Color GapData::GizmoColor() {
    auto* settings = LevelSegmentGizmoSettings::Instance();
    return settings ? settings->gapColor : Color{};
}

void GapData::Describe(Fields& f) { FIELDS(startX, endX, useCustomY, startY, endY); }
