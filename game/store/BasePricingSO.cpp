#include "game/store/BasePricingSO.h"
#include <cmath>

ASSET(StaticPricingSO)
ASSET(CurvePricingSO)
ASSET(ExponentialPricingSO)
ASSET(TablePricingSO)
void BasePricingSO::Describe(Fields& f) { FIELDS(currency, globalMultiplier); }
void StaticPricingSO::Describe(Fields& f) { BasePricingSO::Describe(f); FIELDS(basePrice); }
void CurvePricingSO::Describe(Fields& f) { BasePricingSO::Describe(f); FIELDS(basePrice, curve); }
void ExponentialPricingSO::Describe(Fields& f) { BasePricingSO::Describe(f); FIELDS(basePrice, growthMultiplier); }
void TablePricingSO::Describe(Fields& f) { BasePricingSO::Describe(f); FIELDS(levelCosts); }

int BasePricingSO::ApplyGlobal(int raw) const {
    float multiplier = globalMultiplier > 0 ? globalMultiplier : 1;
    float price = multiplier * float(raw);
    return std::isinf(price) ? 0 : std::max(0, RoundHalfEven(price));
}

int CurvePricingSO::RawPrice(int level) const {
    float factor = curve.Empty() ? 1 : std::max(0.f, curve.Evaluate(float(level)));
    return RoundHalfEven(factor * float(basePrice));
}

int ExponentialPricingSO::RawPrice(int level) const {
    return RoundHalfEven(std::pow(std::max(0.0001, double(growthMultiplier)), level - 1) * basePrice);
}

int TablePricingSO::RawPrice(int level) const {
    return levelCosts.empty() ? 0 : levelCosts[std::min(size_t(level), levelCosts.size()) - 1];
}
