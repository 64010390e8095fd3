// A product as a card of the store: its picture, its name, the player's level or number of it, and what it costs. It is updated with the
// player's wallet, placeables and upgrades.
#pragma once
#include "engine/base/event.h"
#include "game/store/ProductEntry.h"
#include "game/ui/ICarouselChild.h"

class Button;
class Graphic;
class Image;
class PriceTag;
class RectTransform;
class Text;

class CurrencyBundlePanel final : public Component, public ICarouselChild {
public:
    void Setup(std::shared_ptr<const ProductEntry> product);
    void SetSelected(bool selected);                      // a selected card glows, and grows a little
    void SetFirst(bool first);                            // tells whether it is the first card of its row
    void OnCarouselUpdate(float nearness) override;
    const ProductEntry* Product() const { return _product.get(); }
    Event<const ProductEntry*> OnBuyClicked;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    Color Accent() const;
    void Refresh();                                       // updates all that a purchase changes
    void OnAmountChanged(const std::string&, int) { Refresh(); }
    void OnCountChanged(const std::string&, int, int) { Refresh(); }
    void Buy() { OnBuyClicked(_product.get()); }
    Routine Grow(float scale);

    Ref<Image> iconImage;
    Ref<Text> nameText, statusText, amountText, discountBadgeText;
    Ref<PriceTag> priceText;
    Ref<Button> buyButton;
    Ref<RectTransform> levels, reachedLevels;             // for an upgrade: a mark for each level, and over them one for each level reached
    Ref<GameObject> doneMark;                             // replaces the button at the highest level
    Ref<GameObject> glow;                                 // it shines around the selected card
    Ref<GameObject> wares;                                // they fill the wall before the first card
    std::vector<Ref<Graphic>> accents;                    // they have the colour of the product's kind
    Color upgradeColor, currencyColor, gemColor, placementColor;
    float selectedScale = 1.08f;

    std::shared_ptr<const ProductEntry> _product;
    RoutineHandle _growing;
    Subscriptions _heard;
};
