// A piece of road where the player wants one.
#pragma once
#include "game/placeables/PlaceableBase.h"

class PlaceablePlatform final : public PlaceableBase {
public:
    bool oneWay = true;                                   // jumped onto from below
    Ref<Template> spawnVfxPrefab;                         // when the player has placed it
    void Awake() override;
    void Describe(Fields& f);
protected:
    void OnPlaced() override;
};
