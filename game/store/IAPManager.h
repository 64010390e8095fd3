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

    // Returns whether the player got anything: an upgrade at its cap gives nothing.
    bool GrantRewardForProduct(const std::string& productId);
    std::map<std::string, std::function<void()>> productRewards;   // the keys are ids. These are used instead of the catalogue's rewards

    void Awake() override;
};
