#include "game/store/StoreProductManager.h"
#include "game/store/CurrencyBundlePanel.h"
#include "game/store/IAPManager.h"
#include "game/store/ProductCatalogSO.h"
#include "game/ui/AdvancedCarousel.h"

COMPONENT(StoreProductManager)
void StoreProductManager::Describe(Fields& f) {
    FIELDS(itemPanelPrefab, carousel, autoSelectFirstOnOpen);
    SHOW(_selectedIndex);
}

void StoreProductManager::Awake() {
    if (!carousel) carousel = GetComponentInChildren<AdvancedCarousel>(true);
    if (!carousel) return;
    carousel->OnDress.Add(this, &StoreProductManager::Dress);
    carousel->OnSelectedChanged.Add(this, &StoreProductManager::Choose);
    carousel->OnSnapStarted.Add(this, &StoreProductManager::Choose);   // also when a row that was thrown returns to the product that it left
    carousel->OnCenteredChanged.Add(this, &StoreProductManager::HandleCentered);
    carousel->OnTapped.Add(this, &StoreProductManager::HandleTap);
}

// ---- the products ----

static bool Belongs(const ProductEntry& product, StoreCategory category) {
    if (product.EnumerateRewards().empty()) return false; // its reward is missing, so there is nothing to sell
    switch (category) {
        case StoreCategory::Upgrades: return product.IsUpgrade();
        case StoreCategory::Currency: return product.IsCurrency();
        case StoreCategory::Placements: return product.IsPlacement();
        case StoreCategory::Consumables: return !product.IsUpgrade() && !product.IsCurrency() && !product.IsPlacement();
        case StoreCategory::All: break;
    }
    return true;
}

void StoreProductManager::SetCategory(StoreCategory category) {
    if (std::exchange(_currentCategory, category) == category) return;
    ClearSelection();
    PopulateItems();
    TrySelectFirst();
}

void StoreProductManager::PopulateItems() {
    auto* catalog = IAPManager::ProductCatalog();
    if (!catalog || !carousel || !itemPanelPrefab) return;
    _filteredProducts.clear();
    for (auto& product : catalog->Products()) if (Belongs(*product, _currentCategory)) _filteredProducts.push_back(product);
    const int selected = std::min(_selectedIndex, ProductCount() - 1);
    carousel->ShowList(ProductCount(), itemPanelPrefab.get());
    if (selected >= 0) TrySelectIndex(selected);
}

void StoreProductManager::Dress(GameObject* card, int index) {
    auto panel = card->GetComponent<CurrencyBundlePanel>();
    panel->OnBuyClicked.Clear();                          // the card may have shown another product before
    panel->OnBuyClicked.Add(this, &StoreProductManager::HandleBuy);
    panel->Setup(_filteredProducts[size_t(index)]);
    panel->SetSelected(index == _selectedIndex);
    panel->SetFirst(index == 0);
}

// ---- which one is selected ----

const ProductEntry* StoreProductManager::SelectedEntry() const {
    return _selectedIndex >= 0 && _selectedIndex < ProductCount() ? _filteredProducts[size_t(_selectedIndex)].get() : nullptr;
}

void StoreProductManager::TrySelectIndex(int index) {
    if (_filteredProducts.empty() || !carousel) return;
    index = Clamp(index, 0, ProductCount() - 1);
    carousel->SetSelectedImmediate(index);
    Choose(index);
}

void StoreProductManager::Stop() { if (carousel && _selectedIndex >= 0) carousel->StayAt(_selectedIndex); }

// While none is selected, it isn't enough that a product lies in the middle: the player has to choose it.
void StoreProductManager::HandleCentered(int index) { if (_selectedIndex >= 0 && !carousel->IsGliding()) Choose(index); }
void StoreProductManager::HandleTap(int index) { if (_selectedIndex < 0) Choose(index); }

void StoreProductManager::Choose(int index) {
    if (index == _selectedIndex) return;
    Highlight(_selectedIndex, false);
    Highlight(index, true);
    _selectedIndex = index;
    OnProductSelected();
}

void StoreProductManager::Highlight(int index, bool selected) {
    if (GameObject* card = carousel ? carousel->CardOf(index) : nullptr) card->GetComponent<CurrencyBundlePanel>()->SetSelected(selected);
}
