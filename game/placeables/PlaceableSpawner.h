// Spawns placeable items on the road, with their pool, sound and lifetime.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"

class PlaceableBase;
class PlaceableCatalogSO;
class PlaceableItemSO;

class PlaceableSpawner final : public Component {
public:
    static inline Ref<PlaceableSpawner> Instance;
    Event<PlaceableBase*> OnPlaceableSpawned;

    PlaceableCatalogSO* Catalog() const;                  // the catalogue of the game's content, or nullptr
    PlaceableItemSO* GetItem(std::string_view itemId) const;

    // Both return nullptr if there is no such item, or none is left.
    GameObject* Spawn(std::string_view itemId, Vec3 position, bool placedByPlayer = true);
    GameObject* Spawn(PlaceableItemSO* item, Vec3 position, bool placedByPlayer = true);
    GameObject* SpawnAndConsume(std::string_view itemId, Vec3 position, bool placedByPlayer = true);   // it takes the item from the player's inventory

    void Awake() override;
};
