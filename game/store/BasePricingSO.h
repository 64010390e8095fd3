// What a product costs at each level, in which currency. Products without levels cost what level 1 does.
#pragma once
#include "engine/base/curve.h"
#include "game/economy/CurrencyTypeSO.h"

class BasePricingSO : public Asset {
public:
    Ref<CurrencyTypeSO> currency;                         // without it, the product has no price within the game
    float globalMultiplier = 1;                           // 0 or less counts as 1

    bool IsSoftCurrency() const { return bool(currency); }
    std::string CurrencyId() const { return currency ? currency->id : ""; }
    int GetPrice(int level) const { return ApplyGlobal(RawPrice(std::max(level, 1))); }   // never below 0
    void Describe(Fields& f);
protected:
    virtual int RawPrice(int level) const = 0;
private:
    int ApplyGlobal(int raw) const;
};

class StaticPricingSO final : public BasePricingSO {
public:
    int basePrice = 100;
    void Describe(Fields& f);
protected:
    int RawPrice(int) const override { return basePrice; }
};

class CurvePricingSO final : public BasePricingSO {
public:
    int basePrice = 100;
    Curve curve = Curve::Linear(1, 1, 10, 2);             // the level's factor on the base price
    void Describe(Fields& f);
protected:
    int RawPrice(int level) const override;
};

class ExponentialPricingSO final : public BasePricingSO {
public:
    int basePrice = 100;
    float growthMultiplier = 1.15f;                       // from each level to the next
    void Describe(Fields& f);
protected:
    int RawPrice(int level) const override;
};

class TablePricingSO final : public BasePricingSO {
public:
    std::vector<int> levelCosts{100, 150, 225};           // the last one holds for all later levels
    void Describe(Fields& f);
protected:
    int RawPrice(int level) const override;
};
