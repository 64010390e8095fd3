// A piece of road that the player puts down.
#pragma once
#include "game/placeables/PlaceableBase.h"

class PlaceablePlatform final : public PlaceableBase {
public:
    bool oneWay = true;                                   // can be jumped through from below
    Ref<Template> spawnVfxPrefab;                         // only when the player has placed it
    void Awake() override;
    void Describe(Fields& f);
protected:
    void OnPlaced() override;
};
