// A card of a list of characters, pets, eggs or skins. Slots that its template leaves empty aren't shown. In a carousel, the card
// in the middle shows an animated figure if the player owns it.
#pragma once
#include "engine/base/event.h"
#include "game/profile/EntityItemData.h"
#include "game/ui/ICarouselChild.h"

class Button;
class Image;
class PreviewController;
class PriceTag;
class Text;

class EntityItemPanel : public Component, public ICarouselChild {
public:
    void SetupEntity(const EntityItemData& data);
    virtual void SetSelected(bool selected);
    void Cheer();                                         // plays the animated figure's happy animation
    const EntityItemData& Data() const { return _entityData; }
    bool IsUnlocked() const { return _entityData.isUnlocked; }

    int index = 0;                                        // the card's index in its list
    Event<int> OnClicked;

    void Awake() override;
    void OnDisable() override { SetAlive(false); }
    void OnCarouselUpdate(float nearness) override;
    void Describe(Fields& f);
protected:
    virtual void OnEntitySetup() {}                       // for subclasses that show more

    Ref<Image> iconImage, lockIcon;
    Ref<Text> nameText;
    Ref<PriceTag> priceText;
    Ref<GameObject> highlight, lockOverlay;
    Ref<Button> selectButton;                             // without one, it is the button on the same object
    Ref<PreviewController> preview;                       // it shows the animated figure. Without it, the icon stays
    float centerAnimThreshold = 0.98f;                    // a card counts as in the middle from this nearness on
    Color centerIconColor, edgeIconColor{0.7f, 0.7f, 0.7f, 1};   // in a carousel, the icon of an owned card fades between them,
    Color centerSkeletonColor, edgeSkeletonColor{0.6f, 0.6f, 0.6f, 1};   // and its animated figure between these
    bool smoothDimByDistance = true;                      // when off, they don't fade: all but the card in the middle have the edge's colour
    Color lockedTintColor{0.5f, 0.5f, 0.5f, 1};
    bool iconInNativeSize = false;                        // when on, the icon is as large as it is drawn, like the figure that takes its place

private:
    void OnButtonClicked() { OnClicked(index); }
    void SetAlive(bool alive);

    EntityItemData _entityData;
    bool _alive = false;
};
