#include "game/hud/PlaceableSlotUI.h"
#include "engine/base/format.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"

COMPONENT(PlaceableSlotUI)
void PlaceableSlotUI::Describe(Fields& f) {
    FIELDS(iconImage, selectedBorderImage, countText, selectedIndicator, canvasGroup, disabledAlpha, selectedTint, normalTint, countFormat, emptyCountText);
    SHOW(_currentCount, _isSelected);
}

void PlaceableSlotUI::Awake() {
    _button = GetComponent<Button>();
    if (_button) _button->onClick.Add(this, &PlaceableSlotUI::Click);
    if (!canvasGroup) canvasGroup = GetComponent<CanvasGroup>();
    if (!selectedBorderImage && selectedIndicator) selectedBorderImage = selectedIndicator->GetComponent<Image>();
}

void PlaceableSlotUI::Initialize(PlaceableItemSO* item, int initialCount) {
    _item = item;
    Initialize(item ? item->icon.get() : nullptr, item ? item->itemId : "", initialCount);
}

void PlaceableSlotUI::Initialize(Sprite* icon, const std::string& itemId, int initialCount) {
    _itemId = itemId;
    SetIcon(icon);
    SetCount(initialCount);
    ApplyVisualState();
}

void PlaceableSlotUI::Reset() {
    _item = nullptr;
    _isSelected = false;
    _isInteractable = true;
    Initialize(nullptr, "", 0);
}

void PlaceableSlotUI::SetIcon(Sprite* sprite) {
    if (!iconImage) return;
    iconImage->sprite = sprite;
    iconImage->SetEnabled(sprite);
}

void PlaceableSlotUI::SetCount(int count) {
    _currentCount = std::max(count, 0);
    SetText(countText, _currentCount > 0 ? Format(countFormat, _currentCount) : emptyCountText);
}

void PlaceableSlotUI::RefreshCount() { if (auto* owned = PlaceableInventory::OfPlayer.get()) SetCount(owned->GetCount(_itemId)); }

void PlaceableSlotUI::SetInteractable(bool interactable) {
    if (std::exchange(_isInteractable, interactable) != interactable) ApplyVisualState();
}

void PlaceableSlotUI::SetSelected(bool selected) {
    _isSelected = selected;
    ApplyVisualState();
}

void PlaceableSlotUI::OnPointerClick(const PointerEvent&) { if (!_isInteractable) PlaySfx("refused"); }

void PlaceableSlotUI::ApplyVisualState() {
    if (_button) _button->interactable = _isInteractable;
    if (canvasGroup) {
        canvasGroup->alpha = _isInteractable ? 1 : disabledAlpha;
        canvasGroup->blocksRaycasts = _isInteractable || HasItems();
    }
    if (selectedIndicator) selectedIndicator->SetActive(_isSelected);
    if (selectedBorderImage) selectedBorderImage->color = _isSelected ? selectedTint : normalTint;
    if (!iconImage) return;
    iconImage->color = _isSelected && _isInteractable ? selectedTint : normalTint;
    if (!canvasGroup && !_isInteractable) iconImage->color.a = disabledAlpha;
}
