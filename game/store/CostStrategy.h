// What something costs at each level, with its sale.
#pragma once
#include "game/store/ProductEntry.h"
#include <memory>

class ICostStrategy {
public:
    virtual ~ICostStrategy() = default;
    virtual int GetCost(int level, double utc = Time::utc) const = 0;
};

class DynamicLevelCostStrategy final : public ICostStrategy {
public:
    using PriceFunc = std::function<int(int level)>;      // the price without the sale
    DynamicLevelCostStrategy(PriceFunc priceFunc, std::optional<SaleWindow> sale) : _priceFunc(std::move(priceFunc)), _sale(std::move(sale)) {}
    int GetCost(int level, double utc) const override;
private:
    PriceFunc _priceFunc;
    std::optional<SaleWindow> _sale;
};

struct CostStrategyFactory {
    static std::unique_ptr<ICostStrategy> Build(const ProductEntry* entry);   // all is free without an entry or its pricing profile
};
