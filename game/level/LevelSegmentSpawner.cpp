#include "game/level/LevelSegmentSpawner.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "game/core/DebugModifier.h"
#include "game/core/IRun.h"
#include "game/core/LevelItemBase.h"
#include "game/core/Logger.h"
#include "game/core/PoolManager.h"
#include "game/economy/UpgradeManager.h"
#include "game/level/LevelSegment.h"
#include "game/level/SpawnPointSO.h"
#include "game/level/SpawnThemeProfileSO.h"
#include <bit>

namespace {
constexpr size_t UsualItemCount = 32;
int spawnCounter = 0;                                     // never reset, so that two points never share a seed

// The same name gives the same number in every run. Asset names are plain ASCII.
uint32_t NameHash(const std::string& name) {
    uint32_t hash[2] = {5381, 5381};
    for (size_t i = 0; i < name.size(); i++) hash[i % 2] = (hash[i % 2] * 33) ^ uint8_t(name[i]);
    return hash[0] + hash[1] * 1566083941u;
}

uint32_t FloatHash(float v) { return v == 0 ? 0 : std::bit_cast<uint32_t>(v); }

std::optional<int> GlobalSeed(const GameObject& segment) {
    auto* run = IRun::Current();
    return run && run->RandomSeed ? std::optional(int(uint32_t(*run->RandomSeed) + NameHash(segment.name))) : std::nullopt;
}

const SpawnOption* WeightedOption(const std::vector<const SpawnOption*>& options, int seed) {
    if (options.size() == 1) return options[0];
    float sum = 0;
    for (auto* option : options) sum += float(std::max(0, option->weight));
    if (sum <= 0) return options[0];
    float target = sum * float(SeededRandom(seed).Next()), passed = 0;
    for (auto* option : options) if (target <= (passed += float(std::max(0, option->weight)))) return option;
    return options[0];
}
}

void LevelSegmentSpawner::Initialize(LevelSegment* segment) { _segment = segment; }

void LevelSegmentSpawner::Awake() {
    _spawnedObjects.reserve(UsualItemCount);
    gameObject->ExpectChildren(UsualItemCount);
}

// ---- filling the segment ----

void LevelSegmentSpawner::SpawnAll() {
    if (!_segment) return;
    ClearSpawnedObjects();
    std::optional<int> globalSeed = GlobalSeed(*gameObject);
    for (auto& point : _segment->spawnPoints) if (point.config) SpawnPrefabsAtPoint(point, globalSeed);
}

void LevelSegmentSpawner::SpawnPrefabsAtPoint(const SpawnPointData& point, std::optional<int> globalSeed) {
    static std::vector<Vec3> positions;
    static std::vector<const SpawnOption*> options;

    Vec3 base = point.GetWorldPosition(*_segment);
    auto* platform = point.Platform(*_segment);
    positions.clear();
    if (point.pattern) point.pattern->GetPatternPositions(base, platform ? platform->GetWorldRotation(*_segment) : Quat(), positions);
    else positions.push_back(base);
    if (positions.empty()) return;
    int seed = globalSeed.value_or(GetPatternSeed(point));
    if (!ShouldSpawnPattern(*point.config, seed)) return;

    options.clear();
    for (auto& option : point.config->options)
        if (option.IsValid() && option.prefab->Get<LevelItemBase>()->IsWanted()) options.push_back(&option);
    if (options.empty()) return;
    const Template* prefab = WeightedOption(options, seed)->prefab.get();

    GameObject* parent = platform && platform->instance ? platform->instance.get() : gameObject;
    Quat rotation = point.GetWorldRotation(*_segment);
    auto* look = themeProfile ? themeProfile->TryGetOverride(prefab, point.config.get()) : nullptr;
    size_t spawned = 0;
    for (Vec3 position : positions) {
        GameObject* item = SpawnSingleItem(prefab, position, rotation, parent);
        if (!item) continue;
        if (point.laserOverrides) point.laserOverrides->ApplyTo(*item);
        if (point.spikesOverrides) point.spikesOverrides->ApplyTo(*item);
        if (point.tutorialOverrides && point.tutorialOverrides->HasAnyData()) point.tutorialOverrides->ApplyTo(*item);
        if (point.signOverrides) point.signOverrides->ApplyTo(*item);
        if (point.enemyPatrolOverrides) point.enemyPatrolOverrides->ApplyTo(*item);
        if (point.enemyShootingOverrides) point.enemyShootingOverrides->ApplyTo(*item);
        if (look) VisualThemeApplier::Apply(*item, *look);
        if (point.movement && !item->GetComponent<IHandlesOwnMovement>()) item->GetOrAddComponent<ObjectMover>()->Initialize(*point.movement);
        if (point.shooting && !item->GetComponent<IHandlesOwnShooting>()) {
            if (!item->GetComponent<IShooter>()) item->AddComponent(*FindComponentType(ShooterType));
            item->GetComponent<IShooter>()->Initialize(*point.shooting);
        }
        spawned++;
    }
    if (spawned != positions.size())
        Logger::LogError(Format("[LevelSegmentSpawner] Pattern spawn mismatch! Expected: {0}, Spawned: {1}. Prefab: '{2}', Segment: '{3}', Position: ({4:F2}, {5:F2}, {6:F2})",
                                positions.size(), spawned, prefab->name, gameObject->name, base.x, base.y, base.z), Tags::Level);
}

bool LevelSegmentSpawner::ShouldSpawnPattern(const SpawnPointSO& config, int seed) const {
    if (config.options.empty()) return false;
    const std::string& category = config.GetCategory();
    float chance = categoryChances && !category.empty() ? categoryChances->GetChance(category) : 1;
    if (EqualsIgnoreCase(category, "PowerUps") && UpgradeManager::Instance) chance *= UpgradeManager::Instance->GetPowerUpSpawnMultiplier();
    if (chance >= 1 || chance <= 0) return chance > 0;
    SeededRandom dice(seed);                              // not Random, whose numbers visual effects use, too
    dice.Next();                                          // WeightedOption uses the first number
    return dice.Next() <= chance;
}

int LevelSegmentSpawner::GetPatternSeed(const SpawnPointData& point) const {
    uint32_t hash = NameHash(gameObject->name) ^ FloatHash(point.localPosition.x) ^ (FloatHash(point.localPosition.y) << 2);
    if (point.pattern) hash ^= uint32_t(point.pattern->patternType) ^ uint32_t(point.pattern->count);
    return int(uint32_t(spawnCounter++) ^ uint32_t(Time::frameCount) ^ hash);
}

GameObject* LevelSegmentSpawner::SpawnSingleItem(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent) {
    auto* pool = PoolManager::Instance.get();
    GameObject* item = pool ? pool->Get(prefab, position, rotation, parent) : Instantiate(prefab, position, rotation, parent);
    if (!item) {
        Logger::LogError(Format("[LevelSegmentSpawner] Failed to spawn '{0}' at ({1:F2}, {2:F2}, {3:F2}). Pool: {4}, Parent: {5}", prefab->name,
                                position.x, position.y, position.z, pool ? "available" : "null", parent->name), Tags::Level);
        return nullptr;
    }
    if (auto anchor = item->GetComponentInChildren<SpawnAnchor>(true)) item->SetPosition(item->Position() + position - anchor->gameObject->Position());
    if (!item->ActiveSelf()) item->SetActive(true);
    _spawnedObjects.push_back({prefab, item});
    OnObjectSpawned(item);
    return item;
}

// ---- giving the items back ----

void LevelSegmentSpawner::ClearSpawnedObjects() {
    ClearSpawnedObjects(*gameObject);
    _spawnedObjects.clear();
}

void LevelSegmentSpawner::ClearSpawnedObjects(const GameObject& carrier) {
    auto* pool = PoolManager::Instance.get();
    for (size_t i = _spawnedObjects.size(); i-- > 0;) {
        auto [prefab, instance] = _spawnedObjects[i];
        GameObject* item = instance.get();
        if (!item || !item->IsChildOf(&carrier)) continue;   // collected, or moved to another parent
        if (pool && item->ActiveInHierarchy()) pool->Return(prefab.get(), item);
        else Destroy(item);                               // the pool doesn't accept inactive objects
        OnObjectDespawned(item);
    }
}

COMPONENT(LevelSegmentSpawner)
COMPONENT(SpawnAnchor)

float CategorySpawnChancesSO::GetChance(const std::string& category) const {
    auto& overrides = DebugModifier::Instance().CategoryChanceModifiers;
    if (auto found = overrides.find(category); found != overrides.end()) return found->second;
    for (auto& row : categoryChances) if (row.category == category) return row.chance;
    return 1;
}

ASSET(CategorySpawnChancesSO)
void CategorySpawnChancesSO::CategoryChance::Describe(Fields& f) { FIELDS(category, chance); }
void CategorySpawnChancesSO::Describe(Fields& f) { FIELDS(categoryChances); }
