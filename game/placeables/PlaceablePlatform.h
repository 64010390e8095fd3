// A piece of road that the player puts down.
#pragma once
#include "game/placeables/PlaceableBase.h"

class PlaceablePlatform final : public PlaceableBase {
public:
    bool oneWay = true;                                   // when on, the player can jump through it from below
    Ref<Template> spawnVfxPrefab;                         // it only appears when the player has placed the platform
    void Awake() override;
    void Describe(Fields& f);
protected:
    void OnPlaced() override;
};
