// Sells the store's products: checks whether the player may buy it and can pay, asks for a confirmation, and carries out the purchase.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class SoundEventSO;
struct Price;
struct ProductEntry;

class StorePurchaseService final : public Component {
public:
    void Purchase(const ProductEntry* product);
    Event<> OnPurchaseBegin, OnPurchaseEnd;               // OnPurchaseBegin: the player is asked. OnPurchaseEnd: his answer was carried out
    Event<const ProductEntry&> OnPurchaseSuccess;
    Event<const std::string&> OnPurchaseFailed;           // raised when nothing was paid
    void Describe(Fields& f);
private:
    void Refuse(const std::string& title, const std::string& why);
    void Execute(const ProductEntry& product, const Price& price);

    Ref<SoundEventSO> refusedSound;
};
