// Publishes a currency event without changing the wallet, to test its subscribers.
#pragma once
#include "engine/scene/component.h"

class CurrencyEventTester final : public Component {
public:
    int testCoins = 999, testGems = 1;
    void PublishTestEvent();
    void Describe(Fields& f);
};
