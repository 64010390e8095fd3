// What the player can put into the level, as buttons: one opens the edit mode with its thing. While he edits, the way out
// stands beside them, and the ring around it says how long he may take.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class Button;
class EditModeManager;
class GameObject;
class Image;
class PlaceableCatalogSO;
class PlaceableSlotUI;
class RectTransform;
class SoundEventSO;
class Template;

class PlaceableHUDPanel final : public Component {
public:
    void Initialize();
    void Rebuild();
    void RefreshAll();
    void SelectSlot(PlaceableSlotUI* slot);               // nullptr: none
    void SelectSlot(const std::string& itemId);
    void DeselectAll() { SelectSlot(nullptr); }
    void SetVisible(bool visible);

    PlaceableSlotUI* SelectedSlot() const { return _selectedSlot.get(); }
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
    void OnCancelClicked();
    void ShowSlot(PlaceableSlotUI& slot) const;
    void ShowControls(bool shown);
    void ShowTimeLeft();
    void ShowHint();
    void ShowTapHand();

    Ref<GameObject> slotsContainer;                       // none: this object
    Ref<Template> slotPrefab;
    Ref<PlaceableCatalogSO> catalogOverride;
    bool autoBuildOnStart = true;
    bool hideEmptySlots = false;
    Ref<GameObject> editControls;                         // seen while the player edits
    Ref<GameObject> tapHand;                              // points at the first button, for who never has placed anything
    Ref<RectTransform> drawHint, drawHand;                // how to draw, for who never has: the hand goes along it
    Ref<Image> drawnLine;
    float drawTime = 1.3f;                                // seconds from one end to the other
    Ref<Button> cancelButton;
    Ref<Image> timeRing;
    Ref<SoundEventSO> tickSound;                          // in each of the last seconds
    Color timeColor, lateColor;                           // these have the second one
    float lateTime = 3;

    Subscriptions _heard;
    Ref<PlaceableCatalogSO> _catalog;
    Ref<EditModeManager> _editMode;
    std::vector<Ref<PlaceableSlotUI>> _slots;
    Ref<PlaceableSlotUI> _selectedSlot;
    int _secondsLeft = 0;
    bool _isInputBlocked = true, _hasPlaced = false;
};
