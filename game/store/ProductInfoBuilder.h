// What the store's cards show of a product, as things stand now: an upgrade at the price of its next level, anything else with its sale.
#pragma once
#include "game/store/ProductEntry.h"

struct ProductInfoBuilder {
    static ProductInfo Build(const ProductEntry& entry);
    static int CalculateDiscount(int original, int effective, bool onSale);   // per cent
};
