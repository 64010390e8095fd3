// One thing that the player can put into the level: its picture, and how many he has.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

class Button;
class CanvasGroup;
class Image;
class PlaceableItemSO;
class Sprite;
class Text;

class PlaceableSlotUI final : public Component, public IClickHandler {
public:
    void Initialize(PlaceableItemSO* item, int initialCount);
    void Initialize(Sprite* icon, const std::string& itemId, int initialCount);
    void Reset();
    void SetIcon(Sprite* sprite);
    void SetCount(int count);
    void RefreshCount();                                  // reads the count from `countOf` or the player's inventory
    void RefreshCount(const std::function<int(const std::string&)>& countOf) { if (countOf && !_itemId.empty()) SetCount(countOf(_itemId)); }
    void SetInteractable(bool interactable);
    void SetSelected(bool selected);

    PlaceableItemSO* Item() const { return _item.get(); }
    const std::string& ItemId() const { return _itemId; }
    int CurrentCount() const { return _currentCount; }
    bool HasItems() const { return _currentCount > 0; }
    bool IsSelected() const { return _isSelected; }
    bool IsInteractable() const { return _isInteractable; }
    Event<PlaceableSlotUI*> OnClicked;

    void Awake() override;
    void OnPointerClick(const PointerEvent&) override;    // the button ignores it while the slot can't be used, but players hear why nothing happens
    void Describe(Fields& f);
private:
    void Click() { OnClicked(this); }
    void ApplyVisualState();

    Ref<Image> iconImage, selectedBorderImage;
    Ref<Text> countText;
    Ref<GameObject> selectedIndicator;
    Ref<CanvasGroup> canvasGroup;
    float disabledAlpha = 0.4f;
    Color selectedTint{1, 0.92156863f, 0.015686275f, 1}, normalTint;
    std::string countFormat = "x{0}", emptyCountText = "x0";

    Ref<Button> _button;
    Ref<PlaceableItemSO> _item;
    std::string _itemId;
    int _currentCount = 0;
    bool _isSelected = false, _isInteractable = true;
};
