// Lets the player choose one of a list, and what it wears. Characters and pets are chosen alike; they differ in what the large
// button does for the card in the middle.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "game/customise/ActionButtonState.h"

class EntityListControllerBase;
class PreviewController;
class PurchaseDialogService;
class SkinData;
class SkinListController;
class SoundEventSO;

class EntitySelection : public Component {
public:
    void Initialize(PurchaseDialogService* purchaseService);
    void Build();                                         // and closes the list
    void ShowCarousel();                                  // on the one in use
    void HideCarousel();
    void RefreshList();                                   // after a purchase, and whatever else changed the cards
    bool IsCarouselVisible() const { return _isCarouselVisible; }
    int SelectedIndex() const { return _selectedIndex; }  // the card in the middle, not always the one in use

    virtual ActionButtonState GetActionButtonState() const = 0;
    virtual void PerformAction() = 0;
    virtual void UpdatePreview() = 0;                     // shows the one in use
    virtual void Cheer() = 0;                             // it is glad of it

    Event<bool> OnCarouselVisibilityChanged;
    Event<int> OnSelectionChanged;                        // another one is in use
    Event<> OnActionStateChanged;
    void Describe(Fields& f);

protected:
    virtual int FindSelectedIndex() const = 0;            // the one in use
    virtual std::vector<Ref<SkinData>> SkinsAt(int index) const = 0;   // none of what the player hasn't got
    virtual SkinData* WornAt(int index) const = 0;
    virtual void OnEntityClicked(int index);              // its card, while the list is open

    void RefreshSkins();
    void ShowChoice();                                    // another one is in use: closes the list

    Ref<EntityListControllerBase> listController;
    Ref<SkinListController> skinController;
    Ref<PreviewController> previewController;
    Ref<SoundEventSO> selectionSound, chosenSound;        // while the player looks around; when he takes one
    Ref<PurchaseDialogService> _purchaseService;
    int _selectedIndex = 0;
private:
    void OnPanelClicked(int index);
    void OnCarouselSelectionChanged(int index);
    void OnSkinWorn();
    bool _isCarouselVisible = false;
};
