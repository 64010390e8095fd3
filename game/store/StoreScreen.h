// The store: tabs, a row of products, and what the shop says about the selected one.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "game/ui/AnimatedUIScreen.h"
#include <array>

class Button;
class SoundEventSO;
class StoreDetailsController;
class StoreProductManager;
class StorePurchaseService;
enum class StoreCategory;
struct ProductEntry;

class StoreScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnHide(const ScreenArgs& args) override;
    void OnClose(const ScreenArgs& args) override;
    void OnLanguageChanged() override;
    void Describe(Fields& f);
private:
    struct Tab { Ref<Button> button; StoreCategory category; };
    std::array<Tab, 4> Tabs() const;
    void ShowCategory(StoreCategory category);
    void ShowSelected();
    void RefreshSelected();                               // updates the price once something was bought
    void OnBuyClicked(const ProductEntry* product);
    void OnBuySelected();
    void OnPurchaseBegin();
    void OnPurchaseEnd();
    void OnPurchaseSuccess(const ProductEntry& product);
    void OnPurchaseFailed(const std::string& reason);
    void OnUpgradeChanged(const std::string&, int) { RefreshSelected(); }

    Ref<Button> allCategoryButton, upgradesCategoryButton, currencyCategoryButton, placementsCategoryButton;
    // Found among the children where they are missing:
    Ref<StoreProductManager> productManager;
    Ref<StoreDetailsController> detailsController;
    Ref<StorePurchaseService> purchaseService;
    Ref<RectTransform> keeper;                            // the shopkeeper, animated after each purchase
    Ref<SoundEventSO> selectSound, purchaseSound;
    Ref<Template> boughtGoods;                            // the template has a `picture` of the goods, and a text for what they `gain`
    std::vector<EventToken> _tabClicks;
    Subscriptions _heard;                                 // events of the store, while the screen is shown
};
