#include "game/level/PoolStock.h"
#include "engine/scene/routine.h"
#include "game/core/PoolManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/SpawnPointSO.h"
#include "game/level/background/ForegroundSpawner.h"
#include <algorithm>

static constexpr int MadePerFrame = 2;

void PoolStock::Describe(Fields& f) { FIELDS(prefab, count); }

namespace {
void Add(std::vector<PoolStock>& stock, const Template* prefab) {
    if (!prefab || std::any_of(stock.begin(), stock.end(), [&](auto& s) { return s.prefab.get() == prefab; })) return;
    stock.push_back({const_cast<Template*>(prefab)});
}

// An item, and the templates that its components refer to, such as effects and projectiles.
void AddItem(std::vector<PoolStock>& stock, const Template* item) {
    if (!item) return;
    Add(stock, item);
    for (Component* c : item->Prototype()->Components())
        for (const Field& field : c->Type().fields().fields)
            if (field.kind->shape == Kind::Reference && field.kind->asset)
                Add(stock, dynamic_cast<Template*>(field.kind->target(reinterpret_cast<const char*>(c) + field.offset)));
}

void AddSegment(std::vector<PoolStock>& stock, const Template* prefab) {
    if (!prefab) return;
    const LevelSegment* segment = prefab->Get<LevelSegment>();
    if (!segment) return;
    Add(stock, prefab);
    for (auto& platform : segment->platforms) AddItem(stock, platform.GetPrefab());
    for (auto& point : segment->spawnPoints)
        if (point.config) for (Template* item : point.config->GetAllPrefabs()) AddItem(stock, item);
}

// The props that pass in the foreground.
void AddBackground(std::vector<PoolStock>& stock, const Template* background) {
    if (!background) return;
    std::vector<ForegroundSpawner*> spawners;
    background->Prototype()->GetComponentsInChildren(spawners, true);
    for (auto* spawner : spawners) for (auto& prop : spawner->prefabs) Add(stock, prop.get());
}
}

std::vector<PoolStock> StockOf(const LevelConfigSO& level, std::vector<PoolStock> known) {
    AddBackground(known, level.backgroundPrefab.get());
    if (level.sequences) for (Template* segment : level.sequences->AllSegments()) AddSegment(known, segment);
    return known;
}

Routine FillPools(std::vector<PoolStock> stock) {
    int made = 0;
    for (auto& [prefab, count] : stock) {
        auto* pools = PoolManager::Instance.get();
        if (!pools || !prefab) continue;
        int missing = count - pools->GetAvailableCount(prefab.get()) - pools->GetInUseCount(prefab.get());
        for (; missing > 0 && PoolManager::Instance; missing--) {
            PoolManager::Instance->Prewarm(prefab.get(), 1);
            if (++made % MadePerFrame == 0) co_await NextFrame();
        }
    }
}
