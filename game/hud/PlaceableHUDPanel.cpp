#include "game/hud/PlaceableHUDPanel.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/Pulse.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/editmode/EditModeManager.h"
#include "game/hud/PlaceableSlotUI.h"
#include "game/microgames/MicroGameManager.h"

static constexpr float PopTime = 0.12f;                   // seconds each way, of the pulse when an item's count changes
static constexpr float GainedSize = 1.25f, UsedSize = 0.75f;

COMPONENT(PlaceableHUDPanel)
void PlaceableHUDPanel::Describe(Fields& f) {
    FIELDS(slotsContainer, slotPrefab, catalogOverride, autoBuildOnStart, hideEmptySlots);
    SHOW(_isInputBlocked);
}

// ---- the slots ----

void PlaceableHUDPanel::OnEnable() {
    if (auto* owned = PlaceableInventory::OfPlayer.get()) _heard.Add(owned->OnPlaceableChanged, this, &PlaceableHUDPanel::OnPlaceableChanged);
    _editMode = nullptr;
    if (!_slots.empty()) RefreshAll();
    else if (autoBuildOnStart) Initialize();
}

void PlaceableHUDPanel::Initialize() {
    _catalog = catalogOverride ? catalogOverride.get() : GameManager::Content().placeableCatalog.get();
    if (!_catalog) return Logger::LogWarning("[PlaceableHUDPanel] No catalog found! Panel will remain empty.");
    Rebuild();
}

void PlaceableHUDPanel::Rebuild() {
    for (auto& slot : _slots) if (slot) Destroy(slot->gameObject);
    _slots.clear();
    _selectedSlot = nullptr;
    if (!_catalog || !slotPrefab) return;
    for (auto& item : _catalog->items) {
        if (!item) continue;
        GameObject* object = Instantiate(slotPrefab.get(), slotsContainer ? slotsContainer.get() : gameObject);
        auto slot = object->GetComponent<PlaceableSlotUI>();
        if (!slot) {
            Logger::LogWarning("[PlaceableHUDPanel] Slot prefab missing PlaceableSlotUI component!");
            Destroy(object);
            continue;
        }
        object->name = item->itemId;
        object->SetSiblingIndex(int(_slots.size()));      // whatever else stands there comes after them
        auto* owned = PlaceableInventory::OfPlayer.get();
        slot->Initialize(item.get(), owned ? owned->GetCount(item->itemId) : 0);
        slot->OnClicked.Add(this, &PlaceableHUDPanel::OnSlotClicked);
        _slots.push_back(&*slot);
        ShowSlot(*slot);
    }
}

void PlaceableHUDPanel::RefreshAll() {
    for (auto& slot : _slots) {
        slot->RefreshCount();
        ShowSlot(*slot);
    }
}

void PlaceableHUDPanel::ShowSlot(PlaceableSlotUI& slot) const {
    const bool waits = slot.Item() && EditModePreviewController::HasToWait(slot.Item()->prefab.get());
    slot.SetInteractable(!_isInputBlocked && slot.HasItems() && !waits);
    slot.gameObject->SetActive(slot.HasItems() || !hideEmptySlots);
}

bool PlaceableHUDPanel::HasUsableSlot() const {
    return std::ranges::any_of(_slots, [](auto& slot) { return slot->HasItems() && slot->IsInteractable(); });
}

void PlaceableHUDPanel::SetVisible(bool visible) { gameObject->SetActive(visible); }

void PlaceableHUDPanel::OnPlaceableChanged(const std::string& id, int count, int change) {
    for (auto& slot : _slots) {
        if (slot->ItemId() != id) continue;
        slot->SetCount(count);
        ShowSlot(*slot);
        const float size = change > 0 ? GainedSize : UsedSize;
        if (change != 0) StartRoutine(Pulse(slot->gameObject, {1, 1, 1}, {size, size, 1}, PopTime));
        if (slot == _selectedSlot && count <= 0) DeselectAll();
    }
}

// ---- what is selected ----

std::string PlaceableHUDPanel::SelectedItemId() const { return _selectedSlot ? _selectedSlot->ItemId() : ""; }
PlaceableItemSO* PlaceableHUDPanel::SelectedItem() const { return _selectedSlot ? _selectedSlot->Item() : nullptr; }

void PlaceableHUDPanel::SelectSlot(PlaceableSlotUI* slot) {
    if (_selectedSlot == slot) return;
    if (_selectedSlot) _selectedSlot->SetSelected(false);
    _selectedSlot = slot;
    if (slot) {
        slot->SetSelected(true);
        OnSlotSelected(slot);
    } else OnSelectionCleared();
    if (_editMode) _editMode->SetSelectedPlacementId(slot ? slot->ItemId() : "");
}

void PlaceableHUDPanel::SelectSlot(const std::string& itemId) {
    auto found = std::ranges::find_if(_slots, [&](auto& slot) { return slot->ItemId() == itemId; });
    SelectSlot(found == _slots.end() ? nullptr : found->get());
}

void PlaceableHUDPanel::OnSlotClicked(PlaceableSlotUI* slot) {
    if (_isInputBlocked || !slot->HasItems()) return;
    if (auto* hacks = MicroGameManager::Instance.get(); hacks && hacks->HasJustEnded()) return;   // that tap was still meant for the hack
    SelectSlot(slot);
    if (!_editMode || _editMode->IsActive()) return;
    _editMode->EnterEditMode();
    if (!_editMode->IsActive()) DeselectAll();            // the edit mode refused
}

// ---- the run and its edit mode ----

void PlaceableHUDPanel::Update() {
    if (_editMode != EditModeManager::Instance) FollowEditMode();
    ForceStateSync();
}

void PlaceableHUDPanel::ForceStateSync() {
    IRun* run = IRun::Current();
    _isInputBlocked = !run || !run->AllowsPlayerInput() || (_editMode && !_editMode->IsPlaying());
    for (auto& slot : _slots) ShowSlot(*slot);
}

void PlaceableHUDPanel::FollowEditMode() {
    _editMode = EditModeManager::Instance;
    if (_editMode) _heard.Add(_editMode->OnEditModeStateChanged, this, &PlaceableHUDPanel::OnEditModeStateChanged);
}

void PlaceableHUDPanel::OnEditModeStateChanged(bool entered) { if (!entered) DeselectAll(); }
