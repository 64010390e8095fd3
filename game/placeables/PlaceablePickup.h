// Gives the player a number of a placeable item.
#pragma once
#include "engine/base/event.h"
#include "game/pickups/CollectableBase.h"

class PlaceableItemSO;
class WorldText;

struct PlaceableCollectedEvent {
    std::string PlaceableId;
    int Amount;
};

class PlaceablePickup final : public CollectableBase {
public:
    static inline Event<PlaceablePickup*, GameObject*> OnPlaceableCollected;   // passes the pickup and its collector

    PlaceableItemSO* PlaceableItem() const { return placeableItem.get(); }
    std::string ItemId() const;                           // empty without an item
    int Amount() const { return amount; }
    void SetItem(PlaceableItemSO* item, int count);       // at least 1

    void Collect(GameObject* collector) override;
    void OnSpawn() override;
    void Describe(Fields& f);
private:
    void ShowItem();
    Ref<PlaceableItemSO> placeableItem;
    int amount = 1;
    Ref<SpriteRenderer> iconRenderer;                     // none: the first picture on it or below
    Ref<WorldText> amountText;
};
