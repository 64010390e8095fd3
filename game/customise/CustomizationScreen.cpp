#include "game/customise/CustomizationScreen.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/customise/EntitySelection.h"
#include "game/customise/PreviewController.h"
#include "game/customise/UpgradeGridController.h"
#include "game/menus/MenuCourier.h"
#include "game/store/PurchaseDialogService.h"
#include "game/ui/ScreenNames.h"
#include "game/uifx/PriceTag.h"

COMPONENT(CustomizationScreen)
void CustomizationScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(openSkinsButton, actionButton, selectedFace, actionButtonText, selectedButtonText, buttonClickSound, characterSelection, petSelection,
           upgradeGridController, previewController, purchaseService);
}

void CustomizationScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (!purchaseService) purchaseService = gameObject->GetOrAddComponent<PurchaseDialogService>();
    struct Choice { Button* button; void (CustomizationScreen::*click)(); };
    for (Choice c : {Choice{openSkinsButton.get(), &CustomizationScreen::OnOpenSkinsClicked}, {actionButton.get(), &CustomizationScreen::OnActionButtonClicked}})
        if (c.button) c.button->onClick.Add(this, c.click);
    if (upgradeGridController) upgradeGridController->OnUpgradeTileClicked.Add(this, &CustomizationScreen::OnUpgradeTileClicked);
    for (auto& selection : {characterSelection, petSelection}) {
        if (!selection) continue;
        selection->Initialize(purchaseService.get());
        selection->OnCarouselVisibilityChanged.Add(this, &CustomizationScreen::OnCarouselVisibilityChanged);
        selection->OnActionStateChanged.Add(this, &CustomizationScreen::UpdateActionButton);
    }
}

void CustomizationScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    _isClosing = false;
    if (auto* courier = MenuCourier::Instance.get()) courier->ShowRoof(false);
    for (auto& selection : {characterSelection, petSelection}) if (selection) selection->Build();
    if (upgradeGridController) upgradeGridController->Build();
    OnCarouselVisibilityChanged(false);
}

void CustomizationScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    if (auto* courier = MenuCourier::Instance.get()) courier->ShowRoof(true);
}

void CustomizationScreen::OnLanguageChanged() {
    for (auto& selection : {characterSelection, petSelection}) if (selection) selection->RefreshList();
    if (upgradeGridController) upgradeGridController->Build();
}

EntitySelection* CustomizationScreen::OpenSelection() const {
    for (auto& selection : {characterSelection, petSelection}) if (selection && selection->IsCarouselVisible()) return selection.get();
    return nullptr;
}

void CustomizationScreen::OnCarouselVisibilityChanged(bool) {
    if (upgradeGridController) { if (OpenSelection()) upgradeGridController->Hide(); else upgradeGridController->Show(); }
    UpdateActionButton();
}

void CustomizationScreen::UpdateActionButton() {
    const EntitySelection* open = OpenSelection();
    const ActionButtonState state = open ? open->GetActionButtonState() : HiddenButton;
    const bool selected = state.IsSelected && selectedFace;
    if (selectedFace) selectedFace->SetActive(selected);
    if (selected) SetText(selectedButtonText, state.Text);
    if (!actionButton) return;
    actionButton->gameObject->SetActive(state.Visible);
    actionButton->interactable = state.Interactable || selected;
    DimUnlessAffordable(*actionButton, state.Cost);
    SetText(actionButtonText, selected ? "" : state.SubText.empty() ? state.Text : state.Text + " " + state.SubText);
}

void CustomizationScreen::OnActionButtonClicked() {
    PlayButtonSound();
    if (auto* open = OpenSelection()) open->PerformAction();
}

void CustomizationScreen::OnCloseClicked() {
    if (_isClosing) return;
    PlayButtonSound();
    if (auto* open = OpenSelection()) return open->HideCarousel();
    _isClosing = true;
    AnimatedUIScreen::OnCloseClicked();
}

void CustomizationScreen::OnOpenSkinsClicked() {
    PlayButtonSound();
    ShowScreen(ScreenNames::AvatarSkins);
}

void CustomizationScreen::OnUpgradeTileClicked(const std::string& upgradeId) {
    PlayButtonSound();
    purchaseService->ShowUpgradePanel(upgradeId, nullptr);   // the grid updates itself after an upgrade
}

void CustomizationScreen::PlayButtonSound() const { PlaySfx(buttonClickSound.get()); }
