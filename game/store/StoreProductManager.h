// The store's products as a row of cards, one of which is selected: by a drag, a tap or code.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include <memory>

class AdvancedCarousel;
class CurrencyBundlePanel;
class Template;
struct ProductEntry;

enum class StoreCategory { All, Upgrades, Currency, Consumables, Placements };   // consumables: all that fit none of the others

class StoreProductManager final : public Component {
public:
    void SetCategory(StoreCategory category);             // also selects the category's first product
    StoreCategory CurrentCategory() const { return _currentCategory; }
    int ProductCount() const { return int(_filteredProducts.size()); }

    void PopulateItems();                                 // rebuilds them from the catalogue; keeps the selected index, as far as it exists
    void TrySelectFirst() { if (autoSelectFirstOnOpen) TrySelectIndex(0); }
    void TrySelectIndex(int index);                       // does not glide
    void ClearSelection() { Choose(-1); }
    void Stop();                                          // a row that still runs stays at the selected product
    int SelectedIndex() const { return _selectedIndex; }  // -1 if none is selected
    const ProductEntry* SelectedEntry() const;            // nullptr if none is selected

    Event<> OnProductSelected;                            // also raised when none is selected any more
    Event<const ProductEntry*> OnBuyClicked;

    void Awake() override;
    void Describe(Fields& f);
private:
    void Choose(int index);
    void Dress(GameObject* card, int index);
    void HandleCentered(int index);
    void HandleTap(int index);
    void HandleBuy(const ProductEntry* product) { OnBuyClicked(product); }
    void Highlight(int index, bool selected);

    Ref<Template> itemPanelPrefab;
    Ref<AdvancedCarousel> carousel;
    bool autoSelectFirstOnOpen = true;                    // selects the first product when the store or a category is opened
    static inline StoreCategory _currentCategory = StoreCategory::All;   // outlives the screen: the store opens again on the last one
    int _selectedIndex = -1;
    std::vector<std::shared_ptr<ProductEntry>> _filteredProducts;   // in the order of the catalogue
};
