// The placeable items as buttons: a tap on one opens the edit mode with its item.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class EditModeManager;
class GameObject;
class PlaceableCatalogSO;
class PlaceableItemSO;
class PlaceableSlotUI;
class Template;

class PlaceableHUDPanel final : public Component {
public:
    void Initialize();
    void Rebuild();
    void RefreshAll();
    void SelectSlot(PlaceableSlotUI* slot);               // with nullptr, none is selected
    void SelectSlot(const std::string& itemId);
    void DeselectAll() { SelectSlot(nullptr); }
    void SetVisible(bool visible);
    void ForceStateSync();                                // updates whether the buttons accept taps; called every frame

    PlaceableSlotUI* SelectedSlot() const { return _selectedSlot.get(); }
    std::string SelectedItemId() const;                   // empty without a selection
    PlaceableItemSO* SelectedItem() const;
    bool HasUsableSlot() const;                           // one that would open the edit mode now
    bool HasSelection() const { return bool(_selectedSlot); }
    const std::vector<Ref<PlaceableSlotUI>>& Slots() const { return _slots; }
    bool IsInputBlocked() const { return _isInputBlocked; }
    Event<PlaceableSlotUI*> OnSlotSelected;
    Event<> OnSelectionCleared;

    void OnEnable() override;
    void Update() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    void FollowEditMode();
    void OnSlotClicked(PlaceableSlotUI* slot);
    void OnPlaceableChanged(const std::string& id, int count, int change);
    void OnEditModeStateChanged(bool entered);
    void ShowSlot(PlaceableSlotUI& slot) const;

    Ref<GameObject> slotsContainer;                       // none: this object
    Ref<Template> slotPrefab;
    Ref<PlaceableCatalogSO> catalogOverride;
    bool autoBuildOnStart = true;
    bool hideEmptySlots = false;

    Subscriptions _heard;
    Ref<PlaceableCatalogSO> _catalog;
    Ref<EditModeManager> _editMode;
    std::vector<Ref<PlaceableSlotUI>> _slots;
    Ref<PlaceableSlotUI> _selectedSlot;
    bool _isInputBlocked = true;
};
