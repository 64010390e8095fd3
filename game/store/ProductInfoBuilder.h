// Collects what a store card shows: an upgrade has the price of its next level, other products have their current sale.
#pragma once
#include "game/store/ProductEntry.h"

struct ProductInfoBuilder {
    static ProductInfo Build(const ProductEntry& entry);
    static int CalculateDiscount(int original, int effective, bool onSale);   // the discount in per cent
};
