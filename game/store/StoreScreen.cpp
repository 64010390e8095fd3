#include "game/store/StoreScreen.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/IconTags.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/economy/UpgradeManager.h"
#include "game/store/ProductEntry.h"
#include "game/store/StoreDetailsController.h"
#include "game/store/StoreProductManager.h"
#include "game/store/StorePurchaseService.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/StandIn.h"
#include "game/ui/UIAnimator.h"

static constexpr float GoodsHeight = 340;                  // canvas units
static constexpr float GoodsTime = 0.5f;                   // real seconds before a tap can close the dialog, so that they are seen
static constexpr Color ActiveTab, OtherTab{0.7f, 0.7f, 0.7f, 1};

COMPONENT(StoreScreen)
void StoreScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(allCategoryButton, upgradesCategoryButton, currencyCategoryButton, placementsCategoryButton, productManager, detailsController,
           purchaseService, keeper, selectSound, purchaseSound, boughtGoods);
}

void StoreScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (!productManager) productManager = GetComponentInChildren<StoreProductManager>(true);
    if (!detailsController) detailsController = GetComponentInChildren<StoreDetailsController>(true);
    if (!purchaseService) purchaseService = GetComponentInChildren<StorePurchaseService>(true);
    StandInFor(gameObject, productManager, detailsController);

    for (auto& tab : Tabs()) if (tab.button) _tabClicks.push_back(tab.button->onClick.Listen([this, tab] { ShowCategory(tab.category); }));

    productManager->OnProductSelected.Add(this, &StoreScreen::ShowSelected);
    productManager->OnBuyClicked.Add(this, &StoreScreen::OnBuyClicked);
    if (Button* buy = detailsController->BuyButton()) {
        buy->onPress.Add(productManager.get(), &StoreProductManager::Stop);   // the player means the product that is described as his finger comes down
        buy->onClick.Add(this, &StoreScreen::OnBuySelected);
    }
    if (!purchaseService) return;
    purchaseService->OnPurchaseBegin.Add(this, &StoreScreen::OnPurchaseBegin);
    purchaseService->OnPurchaseEnd.Add(this, &StoreScreen::OnPurchaseEnd);
    purchaseService->OnPurchaseSuccess.Add(this, &StoreScreen::OnPurchaseSuccess);
    purchaseService->OnPurchaseFailed.Add(this, &StoreScreen::OnPurchaseFailed);
}

std::array<StoreScreen::Tab, 4> StoreScreen::Tabs() const {
    return {{{allCategoryButton, StoreCategory::All}, {upgradesCategoryButton, StoreCategory::Upgrades}, {currencyCategoryButton, StoreCategory::Currency},
             {placementsCategoryButton, StoreCategory::Placements}}};
}

void StoreScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    AnalyticsManager::LogShopOpen();
    if (auto* upgrades = UpgradeManager::Instance.get()) _heard.Add(upgrades->OnGenericUpgradeChanged, this, &StoreScreen::OnUpgradeChanged);
    ShowCategory(productManager->CurrentCategory());
    detailsController->HideDetails();                     // there may be nothing to select
    productManager->ClearSelection();
    productManager->PopulateItems();
    productManager->TrySelectFirst();
}

void StoreScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    _heard.Clear();
}

void StoreScreen::OnClose(const ScreenArgs& args) {
    UIScreen::OnClose(args);
    SaveProfile();
}

// ---- what it shows ----

void StoreScreen::ShowCategory(StoreCategory category) {
    productManager->SetCategory(category);
    for (auto& tab : Tabs()) {
        if (!tab.button) continue;
        tab.button->colors.normal = tab.category == category ? ActiveTab : OtherTab;
        if (GameObject* mark = tab.button->gameObject->FindChild("chosen")) mark->SetActive(tab.category == category);
    }
}

void StoreScreen::ShowSelected() {
    const ProductEntry* product = productManager->SelectedEntry();
    if (!product) return detailsController->HideDetails();
    PlaySfx(selectSound.get());
    detailsController->ShowDetails(*product);
}

void StoreScreen::RefreshSelected() { if (auto* product = productManager->SelectedEntry()) detailsController->RefreshDetails(*product); }

void StoreScreen::OnLanguageChanged() {
    productManager->PopulateItems();
    RefreshSelected();
}

// ---- buying ----

void StoreScreen::OnBuyClicked(const ProductEntry* product) { if (purchaseService) purchaseService->Purchase(product); }
void StoreScreen::OnBuySelected() { OnBuyClicked(productManager->SelectedEntry()); }
void StoreScreen::OnPurchaseBegin() { detailsController->BeginPurchaseUI(); }
void StoreScreen::OnPurchaseEnd() {
    detailsController->EndPurchaseUI();
    RefreshSelected();
}

static std::string SuccessMessage(const ProductEntry& product) {
    const std::string name = product.GetDisplayName();
    switch (product.GetEffectiveRewardKind()) {
        case RewardKind::Upgrade: return LocalizeFormat("STORE_PURCHASE_SUCCESS_UPGRADE_MSG", name, product.GetUpgradeLevel());
        case RewardKind::Coins: return LocalizeFormat("STORE_PURCHASE_SUCCESS_COINS_MSG", IconTags::CoinWith(product.RewardAmount()));
        case RewardKind::Gems: return LocalizeFormat("STORE_PURCHASE_SUCCESS_GEMS_MSG", IconTags::GemWith(product.RewardAmount()));
        case RewardKind::Placement: return LocalizeFormat("STORE_PURCHASE_SUCCESS_PLACEMENT_MSG", product.EnumerateRewards().front().amount, name);
        default: return LocalizeFormat("STORE_PURCHASE_SUCCESS_MSG", name);
    }
}

void StoreScreen::OnPurchaseSuccess(const ProductEntry& product) {
    PlaySfx(purchaseSound.get());
    const std::string gain = product.IsUpgrade() ? product.upgradeDefinition->EffectInWords(product.GetUpgradeLevel()) : product.GetGain();
    auto goods = [icon = product.icon, gain, look = boughtGoods](RectTransform* area) {
        if (!look) return;
        area->GetComponent<LayoutElement>()->preferredHeight = GoodsHeight;
        GameObject* shown = Instantiate(look.get(), area->gameObject);
        shown->FindChild("picture")->GetComponent<Image>()->sprite = icon;
        shown->FindChild("gain")->GetComponent<Text>()->text = gain;
    };
    auto cheer = [self = Ref(this)] { if (self && self->keeper) self->StartRoutine(UIAnimator::AnimatePunch(self->keeper, 1.15f, 0.4f)); };   // the dialog hid him
    ShowScreen(ScreenNames::Dialog, DialogArgs{.Title = Localize("STORE_PURCHASE_SUCCESS_TITLE"), .Message = SuccessMessage(product), .OnOk = cheer,
                                               .ContentBuilder = goods, .AnswerFrom = GoodsTime});
}
void StoreScreen::OnPurchaseFailed(const std::string& reason) {
    ShowScreen(ScreenNames::Dialog, DialogArgs{.Title = Localize("STORE_PURCHASE_FAILED_TITLE"), .Message = LocalizeFormat("STORE_PURCHASE_FAILED_MSG", reason)});
}
