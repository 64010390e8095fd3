#include "game/placeables/PlaceableSpawner.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/Note.h"
#include "game/core/PoolExtensions.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/placeables/PlaceableBase.h"

COMPONENT(PlaceableSpawner)

void PlaceableSpawner::Awake() {
    if (Instance && Instance != this) Destroy(gameObject);
    else Instance = this;
}

PlaceableCatalogSO* PlaceableSpawner::Catalog() const { return GameManager::Content().placeableCatalog.get(); }

PlaceableItemSO* PlaceableSpawner::GetItem(std::string_view itemId) const { return Catalog() ? Catalog()->GetById(itemId) : nullptr; }

GameObject* PlaceableSpawner::Spawn(std::string_view itemId, Vec3 position, bool placedByPlayer) {
    PlaceableItemSO* item = GetItem(itemId);
    return item ? Spawn(item, position, placedByPlayer) : nullptr;
}

GameObject* PlaceableSpawner::Spawn(PlaceableItemSO* item, Vec3 position, bool placedByPlayer) {
    if (!item || !item->prefab) {
        Logger::LogWarning("[PlaceableSpawner] Cannot spawn: item null or has no prefab");
        return nullptr;
    }
    auto* level = LevelGenerator::Instance.get();
    auto* segment = level ? level->GetSegmentForPosition(position) : nullptr;
    GameObject* placed = SpawnPooled(item->prefab.get(), position, segment ? segment->gameObject : nullptr);   // a path begins where it appears
    if (placed && segment) segment->Adopt(placed);
    if (auto placeable = placed ? placed->GetComponent<PlaceableBase>() : nullptr) {
        placeable->Initialize(item, placedByPlayer);
        placeable->SetPoolPrefab(item->prefab.get());
        OnPlaceableSpawned(placeable);
    }
    return placed;
}

GameObject* PlaceableSpawner::SpawnAndConsume(std::string_view itemId, Vec3 position, bool placedByPlayer) {
    PlaceableItemSO* item = GetItem(itemId);
    if (!item || !item->HasPrefab()) return Spawn(itemId, position, placedByPlayer);   // logs the reason
    auto* owned = PlaceableInventory::OfPlayer.get();
    if (owned && owned->TryUse(itemId)) return Spawn(item, position, placedByPlayer);
    Note("", "[PlaceableSpawner] Cannot spawn: no '{0}' available", itemId);
    return nullptr;
}
