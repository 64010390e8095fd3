#include "game/store/CostStrategy.h"
#include "game/store/BasePricingSO.h"

int DynamicLevelCostStrategy::GetCost(int level, double utc) const {
    const int price = std::max(0, _priceFunc(std::max(level, 1)));
    const int salePrice = _sale ? _sale->GetSalePrice(price, utc) : -1;
    return salePrice < 0 ? price : salePrice;
}

std::unique_ptr<ICostStrategy> CostStrategyFactory::Build(const ProductEntry* entry) {
    if (!entry) return std::make_unique<DynamicLevelCostStrategy>([](int) { return 0; }, std::nullopt);
    auto price = [profile = entry->pricingProfile](int level) { return profile ? profile->GetPrice(level) : 0; };
    return std::make_unique<DynamicLevelCostStrategy>(price, entry->sale);
}
