// Lets the player choose a character or a pet from a list, and its skin. The two differ in what the large button does for the card
// in the middle.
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
    void Build();                                         // also closes the list
    void ShowCarousel();                                  // puts the one in use in the middle
    void HideCarousel();
    void RefreshList();                                   // has to be called after a purchase or another change of the cards
    bool IsCarouselVisible() const { return _isCarouselVisible; }
    int SelectedIndex() const { return _selectedIndex; }  // the card in the middle, not always the one in use

    virtual ActionButtonState GetActionButtonState() const = 0;
    virtual void PerformAction() = 0;                     // does what the large button says
    virtual void UpdatePreview() = 0;                     // shows the one in use
    virtual void Cheer() = 0;                             // plays the figure's happy animation

    Event<bool> OnCarouselVisibilityChanged;
    Event<int> OnSelectionChanged;                        // raised when another one is in use
    Event<> OnActionStateChanged;
    void Describe(Fields& f);

protected:
    virtual int FindSelectedIndex() const = 0;            // finds the one that is in use
    virtual std::vector<Ref<SkinData>> SkinsAt(int index) const = 0;   // empty if the player doesn't own it
    virtual SkinData* WornAt(int index) const = 0;
    virtual void OnEntityClicked(int index);              // called when its card is tapped, while the list is open

    void RefreshSkins();
    void ShowChoice();                                    // shows that another one is in use, and closes the list

    Ref<EntityListControllerBase> listController;
    Ref<SkinListController> skinController;
    Ref<PreviewController> previewController;
    Ref<SoundEventSO> selectionSound, chosenSound;        // selectionSound: when he browses the list. chosenSound: when he chooses one
    Ref<PurchaseDialogService> _purchaseService;
    int _selectedIndex = 0;
private:
    void OnPanelClicked(int index);
    void OnCarouselSelectionChanged(int index);
    void OnSkinWorn();
    bool _isCarouselVisible = false;
};
