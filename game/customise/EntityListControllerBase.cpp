#include "game/customise/EntityListControllerBase.h"
#include "engine/base/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "game/customise/EntityItemPanel.h"
#include "game/core/Tween.h"
#include "game/ui/AdvancedCarousel.h"

void EntityListControllerBase::Describe(Fields& f) {
    FIELDS(canvasGroup, fadeDuration, container, panelPrefab, prevButton, nextButton, previewButton);
    SHOW(selectedIndex);
}

void EntityListControllerBase::Awake() {
    if (prevButton) prevButton->onClick.Add(this, &EntityListControllerBase::Prev);
    if (nextButton) nextButton->onClick.Add(this, &EntityListControllerBase::Next);
    if (previewButton) previewButton->onClick.Add(this, &EntityListControllerBase::HandlePreviewClicked);
    BindCarousel();
}

void EntityListControllerBase::BindCarousel() {
    AdvancedCarousel* found = container ? container->GetComponentInChildren<AdvancedCarousel>(true) : nullptr;
    if (found == boundCarousel.get()) return;
    boundCarousel = found;
    if (!found) return;
    found->OnDress.Add(this, &EntityListControllerBase::SetupPanel);
    found->OnSelectedChanged.Add(this, &EntityListControllerBase::OnCarouselSelected);
}

void EntityListControllerBase::RebindCarousel() {
    BindCarousel();
    if (boundCarousel) boundCarousel->ShowList(Count(), panelPrefab.get());
}

// ---- the cards ----

void EntityListControllerBase::Build(int selected) {
    if (!container || !panelPrefab) return;
    const int count = EntityCount();
    selectedIndex = Clamp(selected, 0, std::max(count - 1, 0));
    RebindCarousel();
    if (boundCarousel) return boundCarousel->SetSelectedImmediate(selectedIndex);
    DestroyChildren(container.get());
    for (int i = 0; i < count; i++) SetupPanel(Instantiate(panelPrefab.get(), container.get()), i);
}

std::vector<EntityItemData> EntityListControllerBase::GetEntities() const {
    std::vector<EntityItemData> all;
    for (int i = 0; i < EntityCount(); i++) all.push_back(GetEntity(i));
    return all;
}

void EntityListControllerBase::SetupPanel(GameObject* card, int index) {
    auto panel = card->GetComponent<EntityItemPanel>();
    panel->index = index;
    panel->OnClicked.Clear();                             // the carousel may reuse a card for another index
    panel->OnClicked.Add(this, &EntityListControllerBase::HandlePanelClicked);
    panel->SetupEntity(GetEntity(index));
    SetPanelSelected(*panel);
}

void EntityListControllerBase::Refresh() { ForEachPanel([this](EntityItemPanel& panel) { panel.SetupEntity(GetEntity(panel.index)); }); }

template <class Call> void EntityListControllerBase::ForEachPanel(Call call, bool alsoHidden) const {
    if (container) ForEachInChildren<EntityItemPanel>(*container, [&](EntityItemPanel& panel) { if (panel.index < Count()) call(panel); }, alsoHidden);
}

EntityItemPanel* EntityListControllerBase::PanelOf(int index) const {
    EntityItemPanel* found = nullptr;
    ForEachPanel([&](EntityItemPanel& panel) { if (panel.index == index) found = &panel; });
    return found;
}

// ---- the selected one ----

void EntityListControllerBase::SetSelected(int index) {
    selectedIndex = Clamp(index, 0, std::max(Count() - 1, 0));
    MarkSelected();
    OnSelectionChanged(selectedIndex);
}

void EntityListControllerBase::OnCarouselSelected(int index) { if (index != selectedIndex) SetSelected(index); }

void EntityListControllerBase::SetPanelSelected(EntityItemPanel& panel) const { panel.SetSelected(panel.index == selectedIndex); }
void EntityListControllerBase::MarkSelected() { ForEachPanel([this](EntityItemPanel& panel) { SetPanelSelected(panel); }, true); }

void EntityListControllerBase::SetSelectedImmediate(int index) {
    SetSelected(index);
    if (boundCarousel) boundCarousel->SetSelectedImmediate(selectedIndex);
}

void EntityListControllerBase::Select(int index) {
    SetSelected(index);
    if (boundCarousel) boundCarousel->Select(selectedIndex);
}

void EntityListControllerBase::Step(int by) {
    if (boundCarousel) boundCarousel->ForceStopInertia(false);   // goes on from the card that is in the middle now
    const int count = std::max(Count(), 1);
    Select((selectedIndex + count + by) % count);
}

// ---- showing and hiding ----

void EntityListControllerBase::ShowCarousel() {
    if (canvasGroup) {
        StopAllRoutines();
        StartRoutine(Fade(1, true));
    } else if (container) container->SetActive(true);
    if (boundCarousel) boundCarousel->SetSelectedImmediate(selectedIndex);
}

void EntityListControllerBase::HideCarousel() {
    if (canvasGroup) {
        StopAllRoutines();
        StartRoutine(Fade(0, false));
    } else if (container) container->SetActive(false);
}

void EntityListControllerBase::SetVisibleImmediate(bool visible) {
    if (canvasGroup) {
        StopAllRoutines();
        canvasGroup->SetVisible(visible);
    } else if (container) container->SetActive(visible);
    if (visible && boundCarousel) boundCarousel->SetSelectedImmediate(selectedIndex);
}

// While it fades out it can still be touched.
Routine EntityListControllerBase::Fade(float alpha, bool touchable) {
    const float from = canvasGroup->alpha;
    if (touchable) canvasGroup->interactable = canvasGroup->blocksRaycasts = true;
    co_await TweenSteps(fadeDuration, [&](float t) { canvasGroup->alpha = Lerp(from, alpha, Clamp01(t)); }, true);
    canvasGroup->alpha = alpha;                           // also with a duration of 0
    canvasGroup->interactable = canvasGroup->blocksRaycasts = touchable;
}
