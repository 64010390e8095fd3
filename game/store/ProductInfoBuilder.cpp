/*
 * Turns a product into the plain values of a store card, reading the upgrade level and the sale at
 * the moment of the call.
 */
#include "game/store/ProductInfoBuilder.h"

int ProductInfoBuilder::CalculateDiscount(int original, int effective, bool onSale) {
    if (!onSale || original <= 0 || effective >= original) return 0;
    // Here 999 instead of 1000 stays 0, unlike in GetDiscountPercent.
    return Clamp(RoundHalfEven((1 - float(effective) / float(original)) * 100), 0, 100);
}

ProductInfo ProductInfoBuilder::Build(const ProductEntry& entry) {
    using Type = ProductInfo::CurrencyType;
    ProductInfo info{.icon = entry.icon, .itemName = entry.GetDisplayName(), .iapProductId = entry.id, .itemId = entry.itemId};
    // Any currency other than gems counts as coins.
    if (entry.IsSoft()) info.currency = entry.IsGems() ? Type::Gems : Type::Coins;
    if (entry.IsUpgrade()) {
        info.price = info.originalPrice = entry.GetUpgradeNextPrice(entry.GetUpgradeLevel());
    } else {
        info.price = entry.GetEffectiveSoftPrice();
        info.originalPrice = entry.SoftPrice();
        info.onSale = entry.IsOnSaleNow();
        info.discountPercent = CalculateDiscount(info.originalPrice, info.price, info.onSale);
    }
    return info;
}
