#include "game/customise/AvatarSelector.h"
#include "game/core/ContentList.h"
#include "game/customise/AvatarPreview.h"
#include "game/profile/EntityItemData.h"
#include <algorithm>

COMPONENT(AvatarSelector)
void AvatarSelector::Describe(Fields& f) { FIELDS(views); }

void AvatarSelector::Initialize(const EntityItemData& character, const EntityItemData& pet) {
    _heard.Clear();
    for (auto& view : views) if (view) _heard.Add(view->OnClicked, this, &AvatarSelector::Select);
    if (auto* view = EntryAt(views, 0)) view->Initialize(character);
    if (auto* view = EntryAt(views, 1)) view->Initialize(pet);
    Mark(EntryAt(views, 0));
}

void AvatarSelector::UpdateAvatars(const EntityItemData& character, const EntityItemData& pet) {
    if (auto* view = EntryAt(views, 0)) view->UpdateEntity(character);
    if (auto* view = EntryAt(views, 1)) view->UpdateEntity(pet);
}

void AvatarSelector::Mark(AvatarPreview* panel) {
    if (selectedPanel) selectedPanel->SetSelected(false);
    selectedPanel = panel;
    if (panel) panel->SetSelected(true);
}

void AvatarSelector::Select(AvatarPreview* panel) {
    Mark(panel);
    auto view = std::ranges::find(views, panel, [](auto& v) { return v.get(); });
    OnSelect(view == views.end() ? -1 : int(view - views.begin()));
}
