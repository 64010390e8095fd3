#include "game/customise/EntitySelection.h"
#include "game/core/ContentList.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/customise/ListControllers.h"
#include "game/customise/PreviewController.h"
#include "game/profile/PlayerManager.h"
#include "game/profile/SkinData.h"
#include "game/store/PurchaseDialogService.h"

void EntitySelection::Describe(Fields& f) {
    FIELDS(listController, skinController, previewController, selectionSound);
    SHOW(_selectedIndex, _isCarouselVisible);
}

void EntitySelection::Initialize(PurchaseDialogService* purchaseService) {
    _purchaseService = purchaseService;
    if (listController) {
        listController->OnOpenCarouselRequested.Add(this, &EntitySelection::ShowCarousel);
        listController->OnSelectionChanged.Add(this, &EntitySelection::OnCarouselSelectionChanged);
        listController->OnPanelClicked.Add(this, &EntitySelection::OnEntityClicked);
    }
    if (skinController) skinController->OnPanelClicked.Add(this, &EntitySelection::OnSkinClicked);
}

void EntitySelection::Build() {
    _isCarouselVisible = false;
    _selectedIndex = FindSelectedIndex();
    if (listController) {
        listController->Build(_selectedIndex);
        listController->SetVisibleImmediate(false);
    }
    RefreshSkins();
    UpdatePreview();
}

void EntitySelection::RefreshList() {
    if (listController) listController->Refresh();
    RefreshSkins();
    OnActionStateChanged();
}

// ---- the list comes and goes ----

void EntitySelection::ShowCarousel() {
    _selectedIndex = FindSelectedIndex();
    _isCarouselVisible = true;
    if (listController) {
        listController->SetSelectedImmediate(_selectedIndex);
        listController->ShowCarousel();
    }
    if (previewController) previewController->Hide();
    OnCarouselVisibilityChanged(true);
}

void EntitySelection::HideCarousel() {
    _isCarouselVisible = false;
    if (listController) listController->HideCarousel();
    UpdatePreview();
    OnCarouselVisibilityChanged(false);
}

// ---- choosing in it ----

void EntitySelection::OnEntityClicked(int index) {
    PlaySelectionSound();
    if (!_isCarouselVisible) ShowCarousel();
    else listController->SetSelectedImmediate(index);
}

void EntitySelection::OnCarouselSelectionChanged(int index) {
    if (!_isCarouselVisible || index == std::exchange(_selectedIndex, index)) return;
    RefreshSkins();
    OnActionStateChanged();
}

void EntitySelection::TellSelected(int index) {
    _selectedIndex = index;
    PlaySelectionSound();
    HideCarousel();
    Cheer();
    OnSelectionChanged(index);
}

// ---- what it wears ----

void EntitySelection::RefreshSkins() {
    if (!skinController) return;
    const auto skins = SkinsAt(_selectedIndex);
    const SkinData* worn = WornAt(_selectedIndex);
    skinController->Build(skins, worn ? IndexOfEntry(skins, &SkinData::SkinName, worn->SkinName()) : 0);
}

void EntitySelection::OnSkinClicked(int skinIndex) {
    SkinData* skin = EntryAt(SkinsAt(_selectedIndex), skinIndex);
    if (!skin) return;
    if (PlayerManager::Instance->IsUnlocked(skin)) WearSkin(skin);
    else if (_purchaseService) _purchaseService->TryPurchaseSkin(skin, [self = Ref(this), skin] { if (self) self->WearSkin(skin); });
}

void EntitySelection::WearSkin(SkinData* skin) {
    if (!PlayerManager::Instance->Select(skin)) return;
    PlaySelectionSound();
    if (listController) listController->Refresh();        // the card wears it, too
    RefreshSkins();
    if (!_isCarouselVisible) UpdatePreview();
}

void EntitySelection::PlaySelectionSound() const { PlaySfx(selectionSound.get()); }
