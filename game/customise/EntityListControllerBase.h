// A list of cards, one of which is selected: in a carousel, or side by side in a container without one. A long carousel makes
// only the cards that are in view.
//
// list->Build(selected);                             // from then on it raises OnSelectionChanged and OnPanelClicked
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class AdvancedCarousel;
class Button;
class CanvasGroup;
class EntityItemPanel;
struct EntityItemData;

class EntityListControllerBase : public Component {
public:
    virtual int EntityCount() const = 0;
    virtual EntityItemData GetEntity(int index) const = 0;   // describes the entry as it stands now
    std::vector<EntityItemData> GetEntities() const;

    void Build(int selected);                             // makes the list from scratch. Raises no event
    void Refresh();                                       // updates entries whose state has changed
    void SetSelected(int index);                          // leaves the carousel where it is
    void Select(int index);                               // lets the carousel glide to the card
    void SetSelectedImmediate(int index);                 // lets the carousel jump to the card
    void Prev() { Step(-1); }                             // wraps around at the ends
    void Next() { Step(1); }
    void ShowCarousel();
    void HideCarousel();
    void SetVisibleImmediate(bool visible);
    void BindCarousel();                                  // the one in the container, if there is one
    void RebindCarousel();                                // binds the carousel, and makes its cards anew

    int SelectedIndex() const { return selectedIndex; }
    int Count() const { return EntityCount(); }
    EntityItemPanel* PanelOf(int index) const;            // the card of that index, or nullptr while it is out of view

    Event<int> OnSelectionChanged;                        // raised whether the player or code has changed it
    Event<int> OnPanelClicked;
    Event<> OnOpenCarouselRequested;

    void Awake() override;
    void Describe(Fields& f);
private:
    void Step(int by);
    void MarkSelected();
    void SetupPanel(GameObject* card, int index);
    void SetPanelSelected(EntityItemPanel& panel) const;
    template <class Call> void ForEachPanel(Call call, bool alsoHidden = false) const;
    void OnCarouselSelected(int index);
    void HandlePanelClicked(int index) { OnPanelClicked(index); }
    void HandlePreviewClicked() { OnOpenCarouselRequested(); }
    Routine Fade(float alpha, bool touchable);

    Ref<CanvasGroup> canvasGroup;                         // it fades the list. Without it, the container is switched on and off
    float fadeDuration = 0.2f;
    Ref<GameObject> container;
    Ref<Template> panelPrefab;
    Ref<Button> prevButton, nextButton, previewButton;

    Ref<AdvancedCarousel> boundCarousel;
    int selectedIndex = 0;
};
