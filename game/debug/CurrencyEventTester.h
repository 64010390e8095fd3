// Tells everybody that the player's money has changed, without touching it: for trying out who listens.
#pragma once
#include "engine/scene/component.h"

class CurrencyEventTester final : public Component {
public:
    int testCoins = 999, testGems = 1;
    void PublishTestEvent();
    void Describe(Fields& f);
};
