#include "game/placeables/PlaceablePlatform.h"
#include "engine/physics/collider.h"
#include "game/core/VfxSpawner.h"

COMPONENT(PlaceablePlatform)
void PlaceablePlatform::Describe(Fields& f) {
    PlaceableBase::Describe(f);
    FIELDS(oneWay, spawnVfxPrefab);
}

void PlaceablePlatform::Awake() {
    PlaceableBase::Awake();
    if (auto collider = GetComponent<Collider>(); collider && oneWay) collider->oneWay = true;
}

void PlaceablePlatform::OnPlaced() {
    PlaceableBase::OnPlaced();
    if (WasPlacedByPlayer()) PlayEffect(spawnVfxPrefab.get(), gameObject);
}
