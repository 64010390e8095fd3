#include "game/store/CurrencyBundlePanel.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/RewardGrantService.h"
#include "game/economy/UpgradeManager.h"
#include "game/store/ProductInfoBuilder.h"
#include "game/uifx/PriceTag.h"
#include "game/uifx/Tint.h"

static constexpr float GrowTime = 0.12f;                  // seconds
static constexpr float LevelMark = 26;                    // canvas units

COMPONENT(CurrencyBundlePanel)
void CurrencyBundlePanel::Describe(Fields& f) {
    FIELDS(iconImage, nameText, statusText, amountText, discountBadgeText, priceText, buyButton, levels, reachedLevels, doneMark, glow, wares, accents,
           upgradeColor, currencyColor, gemColor, placementColor, selectedScale);
}

void CurrencyBundlePanel::Awake() { if (buyButton) buyButton->onClick.Add(this, &CurrencyBundlePanel::Buy); }

void CurrencyBundlePanel::OnEnable() {
    if (auto* wallet = CurrencyManager::OfPlayer.get()) _heard.Add(wallet->OnCurrencyChanged, this, &CurrencyBundlePanel::OnAmountChanged);
    if (auto* items = PlaceableInventory::OfPlayer.get()) _heard.Add(items->OnPlaceableChanged, this, &CurrencyBundlePanel::OnCountChanged);
    if (auto* upgrades = UpgradeManager::Instance.get()) _heard.Add(upgrades->OnGenericUpgradeChanged, this, &CurrencyBundlePanel::OnAmountChanged);
}

// ---- what it shows ----

Color CurrencyBundlePanel::Accent() const {
    switch (_product->GetEffectiveRewardKind()) {
        case RewardKind::Upgrade: return upgradeColor;
        case RewardKind::Coins: return currencyColor;
        case RewardKind::Gems: return gemColor;
        default: return placementColor;
    }
}

static std::string NameOf(const ProductEntry& product) {
    const std::string name = ToUpper(product.GetLocalizedName(true));
    return product.IsPlacement() ? Format("{0} x{1}", name, product.EnumerateRewards().front().amount) : name;
}

void CurrencyBundlePanel::Setup(std::shared_ptr<const ProductEntry> product) {
    _product = std::move(product);
    Tint(accents, Accent());
    if (iconImage) iconImage->sprite = _product->icon;
    SetText(nameText, NameOf(*_product));
    SetText(amountText, _product->IsCurrency() ? std::to_string(_product->RewardAmount()) : "");
    Refresh();
}

static std::string StatusOf(const ProductEntry& product) {
    if (product.IsMaxed()) return Localize("LABEL_MAX_LEVEL", "MAX");
    if (product.IsUpgrade()) return LocalizeFormat("LABEL_LEVEL", product.GetUpgradeLevel());
    const auto rewards = product.EnumerateRewards();
    return product.IsCurrency() || rewards.empty() ? "" : LocalizeFormat("LABEL_OWNED_COUNT", RewardGrantService::Owned(rewards.front()));
}

void CurrencyBundlePanel::Refresh() {
    if (!_product) return;
    const ProductInfo info = ProductInfoBuilder::Build(*_product);
    const bool maxed = _product->IsMaxed();
    SetText(statusText, StatusOf(*_product));
    if (levels) {
        levels->gameObject->SetActive(_product->IsUpgrade());
        levels->SetWidth(LevelMark * float(_product->GetUpgradeCap()));
        reachedLevels->SetWidth(LevelMark * float(std::min(_product->GetUpgradeLevel(), _product->GetUpgradeCap())));
    }
    if (discountBadgeText) {
        const int discount = maxed ? 0 : _product->GetDiscountPercent();
        discountBadgeText->gameObject->SetActive(discount > 0);
        discountBadgeText->text = Format("-{0}%", discount);
    }
    if (priceText) priceText->Show({info.price, _product->Currency()});
    if (buyButton) buyButton->interactable = !maxed;
    if (buyButton && doneMark) {
        buyButton->gameObject->SetActive(!maxed);
        doneMark->SetActive(maxed);
    }
}

void CurrencyBundlePanel::SetFirst(bool first) { if (wares) wares->SetActive(first); }

// ---- its size, which a carousel overrides ----

void CurrencyBundlePanel::OnCarouselUpdate(float nearness) {
    const float scale = Lerp(1.f, selectedScale, Clamp01(nearness));
    gameObject->SetLocalScale({scale, scale, 1});
}

void CurrencyBundlePanel::SetSelected(bool selected) {
    if (glow) glow->SetActive(selected);
    StopRoutine(_growing);
    _growing = StartRoutine(Grow(selected ? selectedScale : 1));
}

Routine CurrencyBundlePanel::Grow(float target) {
    const float from = gameObject->LocalScale().x;
    return TweenSteps(GrowTime, [=, this](float part) {
        const float scale = Lerp(from, target, Clamp01(part));
        gameObject->SetLocalScale({scale, scale, 1});
    });
}
