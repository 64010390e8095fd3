#include "game/hud/PlaceableHUDPanel.h"
#include "engine/base/time.h"
#include "engine/storage/storage.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/ScalePunch.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/editmode/EditModeManager.h"
#include "game/hud/PlaceableSlotUI.h"

namespace {
constexpr const char* HasPlacedKey = "EditMode_Placed";
constexpr float PopTime = 0.12f;                          // seconds each way, of a button that has got more
constexpr float TapsPerSecond = 1.2f, TapDepth = 0.18f;   // of the hand: how much smaller it gets
}

COMPONENT(PlaceableHUDPanel)
void PlaceableHUDPanel::Describe(Fields& f) {
    FIELDS(slotsContainer, slotPrefab, catalogOverride, autoBuildOnStart, hideEmptySlots, editControls, tapHand, drawHint, drawHand, drawnLine, drawTime, cancelButton, timeRing, tickSound, timeColor, lateColor,
           lateTime);
    SHOW(_isInputBlocked);
}

// ---- the slots ----

void PlaceableHUDPanel::OnEnable() {
    if (cancelButton) _heard.Add(cancelButton->onClick, this, &PlaceableHUDPanel::OnCancelClicked);
    if (auto* owned = PlaceableInventory::OfPlayer.get()) _heard.Add(owned->OnPlaceableChanged, this, &PlaceableHUDPanel::OnPlaceableChanged);
    _editMode = nullptr;
    _hasPlaced = Preferences::GetInt(HasPlacedKey);
    ShowControls(false);
    if (!_slots.empty()) RefreshAll();
    else if (autoBuildOnStart) Initialize();
}

void PlaceableHUDPanel::Initialize() {
    auto* content = GameManager::Content();
    _catalog = catalogOverride ? catalogOverride.get() : content ? content->placeableCatalog.get() : nullptr;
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
        auto* owned = PlaceableInventory::OfPlayer.get();
        slot->Initialize(item.get(), owned ? owned->GetCount(item->itemId) : 0);
        slot->OnClicked.Add(this, &PlaceableHUDPanel::OnSlotClicked);
        _slots.push_back(&*slot);
        ShowSlot(*slot);
    }
    if (editControls) editControls->SetSiblingIndex(-1);  // after them
    if (tapHand) tapHand->SetSiblingIndex(-1);
}

void PlaceableHUDPanel::RefreshAll() {
    for (auto& slot : _slots) {
        slot->RefreshCount();
        ShowSlot(*slot);
    }
}

void PlaceableHUDPanel::ShowSlot(PlaceableSlotUI& slot) const {
    slot.SetInteractable(!_isInputBlocked && slot.HasItems());
    slot.gameObject->SetActive(slot.HasItems() || !hideEmptySlots);
}

void PlaceableHUDPanel::SetVisible(bool visible) { gameObject->SetActive(visible); }

void PlaceableHUDPanel::OnPlaceableChanged(const std::string& id, int count, int change) {
    for (auto& slot : _slots) {
        if (slot->ItemId() != id) continue;
        slot->SetCount(count);
        ShowSlot(*slot);
        if (change > 0) StartRoutine(ScalePunch(slot->gameObject, {1, 1, 1}, {1.25f, 1.25f, 1}, PopTime, nullptr, nullptr, true));
        if (slot == _selectedSlot && count <= 0) DeselectAll();
    }
}

// ---- what is selected ----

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
    SelectSlot(slot);
    if (!_editMode || _editMode->IsActive()) return;
    _editMode->EnterEditMode();
    if (!_editMode->IsActive()) DeselectAll();            // it wasn't the moment
}

// ---- the run and its edit mode ----

void PlaceableHUDPanel::Update() {
    if (_editMode != EditModeManager::Instance) FollowEditMode();
    IRun* run = IRun::Current();
    bool blocked = !run || !run->AllowsPlayerInput();
    if (std::exchange(_isInputBlocked, blocked) != blocked) for (auto& slot : _slots) ShowSlot(*slot);
    ShowTapHand();
    if (!_editMode || !_editMode->IsActive()) return;
    ShowTimeLeft();
    ShowHint();
}

void PlaceableHUDPanel::FollowEditMode() {
    _editMode = EditModeManager::Instance;
    if (_editMode) _heard.Add(_editMode->OnEditModeStateChanged, this, &PlaceableHUDPanel::OnEditModeStateChanged);
}

void PlaceableHUDPanel::OnEditModeStateChanged(bool entered) {
    ShowControls(entered);
    if (entered) return;
    DeselectAll();
    if (_hasPlaced || !_editMode->Credits().PlacedThisRun()) return;
    _hasPlaced = true;
    Preferences::SetInt(HasPlacedKey, 1);
}

void PlaceableHUDPanel::ShowControls(bool shown) {
    if (editControls) editControls->SetActive(shown);
    if (drawHint) drawHint->gameObject->SetActive(false);
}

void PlaceableHUDPanel::OnCancelClicked() { if (_editMode) _editMode->CancelEditing(); }

void PlaceableHUDPanel::ShowTimeLeft() {
    if (!timeRing) return;
    timeRing->fillAmount = 1 - _editMode->EditTimeProgress01();
    bool late = _editMode->EditTimeRemaining() <= lateTime;
    timeRing->color = late ? lateColor : timeColor;
    int seconds = int(_editMode->EditTimeRemaining());
    if (std::exchange(_secondsLeft, seconds) != seconds && late) PlaySfx(tickSound.get());
}

void PlaceableHUDPanel::ShowHint() {
    if (!drawHint || !drawHand || !drawnLine) return;
    bool draws = _editMode->Preview()->SupportsStretch();
    drawHint->gameObject->SetActive(!_hasPlaced && !_editMode->IsAiming());
    drawnLine->gameObject->SetActive(draws);
    float part = float(std::fmod(Time::unscaledTime / drawTime, 1.)), there = std::min(1.f, part * 1.4f);   // and rests at the end
    drawnLine->fillAmount = there;
    drawHand->SetAnchoredPosition({(draws ? there : 0.5f) * drawHint->LocalRect().width, 0});
}

void PlaceableHUDPanel::ShowTapHand() {
    if (!tapHand) return;
    bool any = std::ranges::any_of(_slots, [](auto& slot) { return slot->HasItems(); });
    bool shown = any && !_hasPlaced && !_isInputBlocked && !(_editMode && _editMode->IsActive());
    tapHand->SetActive(shown);
    if (!shown) return;
    float size = 1 - TapDepth * (0.5f + 0.5f * float(std::sin(Time::unscaledTime * TapsPerSecond * 2 * Pi)));
    tapHand->SetLocalScale({size, size, 1});
}
