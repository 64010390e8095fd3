#include "game/store/ProductEntry.h"
#include "game/core/calls.h"
#include "game/economy/PriceFormatter.h"
#include "game/store/BasePricingSO.h"

static constexpr int64_t TicksPerSecond = 10'000'000, TicksUntil1970 = 621'355'968'000'000'000;

bool SaleWindow::IsActive(double utc) const {
    int64_t ticks = TicksUntil1970 + int64_t(utc * double(TicksPerSecond));
    return saleSoftPrice > 0 && (startTicks <= 0 || ticks >= startTicks) && (endTicks <= 0 || ticks <= endTicks);
}

int SaleWindow::GetSalePrice(int basePrice, double utc) const {
    if (!IsActive(utc)) return -1;
    return basePrice <= 0 ? saleSoftPrice : std::min(saleSoftPrice, basePrice);
}

bool ProductEntry::IsSoft() const { return pricingProfile && pricingProfile->IsSoftCurrency(); }

int ProductEntry::GetCost(int level, double utc) const {
    int price = pricingProfile ? pricingProfile->GetPrice(level) : 0;
    int salePrice = sale ? sale->GetSalePrice(price, utc) : -1;
    return salePrice < 0 ? price : salePrice;
}

std::string ProductEntry::CurrentPrice() const {
    return IsSoft() ? PriceFormatter::FormatWith(pricingProfile->currency.get(), GetCost(1)) : "";
}

std::string ProductEntry::StrikePrice() const {
    return DiscountPercent() ? PriceFormatter::FormatWith(pricingProfile->currency.get(), pricingProfile->GetPrice(1)) : "";
}

int ProductEntry::DiscountPercent(double utc) const {
    int base = IsSoft() ? pricingProfile->GetPrice(1) : 0, now = GetCost(1, utc);
    return now < base ? Clamp(RoundHalfEven((1 - float(now) / float(base)) * 100), 1, 100) : 0;
}

std::string ProductEntry::GetDisplayName() const {
    std::string text = Trim(localizationKey).empty() ? "" : Localize(localizationKey, id);
    return Trim(text).empty() ? id : text;
}
