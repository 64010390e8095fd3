// Gives the player what a product of the catalogue holds.
#pragma once
#include "engine/scene/component.h"
#include <functional>
#include <map>

class ProductCatalogSO;

class IAPManager : public Component {
public:
    static inline Ref<IAPManager> Instance;
    static ProductCatalogSO* ProductCatalog();            // nullptr without content

    // Whether anything came of it: an upgrade at its cap gives nothing.
    bool GrantRewardForProduct(const std::string& productId);
    std::map<std::string, std::function<void()>> productRewards;   // by id, in the place of what the catalogue says

    void Awake() override;
};
