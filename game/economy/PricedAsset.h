// What the player can buy with coins, gems or another currency: characters, skins.
#pragma once
#include "game/economy/Price.h"

class PricedAsset : public Asset, public Price {
public:
    void Describe(Fields& f) { FIELDS(price, currency); }
};
