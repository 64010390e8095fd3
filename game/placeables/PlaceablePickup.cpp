#include "game/placeables/PlaceablePickup.h"
#include "engine/base/format.h"
#include "engine/draw/sprite.h"
#include "engine/text/worldtext.h"
#include "game/core/EventBus.h"
#include "game/core/Note.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"

COMPONENT(PlaceablePickup)
void PlaceablePickup::Describe(Fields& f) {
    CollectableBase::Describe(f);
    FIELDS(placeableItem, amount, iconRenderer, amountText);
}

std::string PlaceablePickup::ItemId() const { return placeableItem ? placeableItem->itemId : ""; }

void PlaceablePickup::SetItem(PlaceableItemSO* item, int count) {
    placeableItem = item;
    amount = std::max(1, count);
    ShowItem();
}

void PlaceablePickup::OnSpawn() {
    CollectableBase::OnSpawn();
    ShowItem();
}

void PlaceablePickup::ShowItem() {
    SpriteRenderer* face = iconRenderer ? iconRenderer.get() : Face();
    if (face && placeableItem && placeableItem->icon) face->sprite = placeableItem->icon;
    if (amountText) amountText->text = Format("x{0}", amount);
}

void PlaceablePickup::Collect(GameObject* collector) {
    if (!CanCollect(collector)) return;
    std::string id = ItemId();
    if (id.empty()) {
        Logger::LogWarning("[PlaceablePickup] Cannot collect - ItemId is null/empty. PlaceableItem: " + (placeableItem ? placeableItem->name : "null"), Tags::Player);
        return CollectableBase::Collect(collector);
    }
    if (auto* owned = PlaceableInventory::OfPlayer.get()) {
        owned->Add(id, amount);
        Note(Tags::Player, "[PlaceablePickup] Collected {0}x '{1}'. New count: {2}", amount, id, owned->GetCount(id));
    } else Logger::LogWarning("[PlaceablePickup] PlaceableInventory is null - cannot add '" + id + "'", Tags::Player);
    OnPlaceableCollected(this, collector);
    EventBus::Instance().Publish(PlaceableCollectedEvent{id, amount});
    CollectableBase::Collect(collector);
}
