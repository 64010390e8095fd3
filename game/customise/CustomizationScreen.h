// Where the player chooses his character, its skin and his pet, and buys upgrades. Its middle shows either the ones in use with all
// upgrades, or one of the two lists.
#pragma once
#include "game/ui/AnimatedUIScreen.h"

class Button;
class EntitySelection;
class PreviewController;
class PurchaseDialogService;
class SoundEventSO;
class Text;
class UpgradeGridController;

class CustomizationScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnHide(const ScreenArgs& args) override;
    void OnLanguageChanged() override;
    void Describe(Fields& f);
private:
    void OnCloseClicked() override;                       // leaves a list first, and then the screen
    void OnOpenSkinsClicked();
    void OnActionButtonClicked();
    void OnUpgradeTileClicked(const std::string& upgradeId);
    void OnCarouselVisibilityChanged(bool visible);
    void UpdateActionButton();
    EntitySelection* OpenSelection() const;               // the selection whose list is open, or nullptr
    void PlayButtonSound() const;

    Ref<Button> openSkinsButton, actionButton;
    Ref<GameObject> selectedFace;                         // covers the action button if the one in the middle is in use
    Ref<Text> actionButtonText, selectedButtonText;
    Ref<SoundEventSO> buttonClickSound;
    Ref<EntitySelection> characterSelection, petSelection;
    Ref<UpgradeGridController> upgradeGridController;
    Ref<PreviewController> previewController;
    Ref<PurchaseDialogService> purchaseService;           // without one, the screen makes its own
    bool _isClosing = false;
};
