#include "game/customise/EntitySelection.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/customise/EntityItemPanel.h"
#include "game/customise/ListControllers.h"
#include "game/customise/PreviewController.h"
#include "game/profile/PlayerManager.h"
#include "game/profile/SkinData.h"
#include "game/store/PurchaseDialogService.h"

void EntitySelection::Describe(Fields& f) {
    FIELDS(listController, skinController, previewController, selectionSound, chosenSound);
    SHOW(_selectedIndex, _isCarouselVisible);
}

void EntitySelection::Initialize(PurchaseDialogService* purchaseService) {
    _purchaseService = purchaseService;
    if (listController) {
        listController->OnOpenCarouselRequested.Add(this, &EntitySelection::ShowCarousel);
        listController->OnSelectionChanged.Add(this, &EntitySelection::OnCarouselSelectionChanged);
        listController->OnPanelClicked.Add(this, &EntitySelection::OnPanelClicked);
    }
    if (!skinController) return;
    skinController->Initialize(purchaseService);
    skinController->OnWorn.Add(this, &EntitySelection::OnSkinWorn);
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

// ---- opening and closing the list ----

void EntitySelection::ShowCarousel() {
    _selectedIndex = FindSelectedIndex();
    _isCarouselVisible = true;
    if (listController) {
        listController->SetSelectedImmediate(_selectedIndex);
        listController->ShowCarousel();
    }
    RefreshSkins();
    if (previewController) previewController->Hide();
    OnCarouselVisibilityChanged(true);
}

void EntitySelection::HideCarousel() {
    _isCarouselVisible = false;
    if (listController) listController->HideCarousel();
    if (previewController) previewController->Show();     // it also holds the buttons that open the lists
    UpdatePreview();
    OnCarouselVisibilityChanged(false);
}

// ---- choosing in it ----

void EntitySelection::OnPanelClicked(int index) { if (_isCarouselVisible) OnEntityClicked(index); }   // ignored while the list fades out

void EntitySelection::OnEntityClicked(int index) { listController->Select(index); }

void EntitySelection::OnCarouselSelectionChanged(int index) {
    if (!_isCarouselVisible || index == std::exchange(_selectedIndex, index)) return;
    PlaySfx(selectionSound.get());
    RefreshSkins();
    OnActionStateChanged();
}

void EntitySelection::ShowChoice() {
    _selectedIndex = FindSelectedIndex();
    RefreshList();
    PlaySfx(chosenSound.get());
    HideCarousel();
    Cheer();
    OnSelectionChanged(_selectedIndex);
}

// ---- skins ----

void EntitySelection::RefreshSkins() { if (skinController) skinController->Build(SkinsAt(_selectedIndex), WornAt(_selectedIndex)); }

void EntitySelection::OnSkinWorn() {
    PlaySfx(chosenSound.get());
    EntityItemPanel* card = listController ? listController->PanelOf(_selectedIndex) : nullptr;
    if (!card) return;
    card->SetupEntity(listController->GetEntity(_selectedIndex));
    card->Cheer();
}
