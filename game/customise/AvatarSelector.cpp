#include "game/customise/AvatarSelector.h"
#include "game/customise/AvatarPreview.h"
#include "game/profile/EntityItemData.h"
#include <algorithm>

COMPONENT(AvatarSelector)
void AvatarSelector::Describe(Fields& f) { FIELDS(views); }

void AvatarSelector::Initialize(const EntityItemData& character, const EntityItemData& pet) {
    _heard.Clear();
    for (auto& view : views) _heard.Add(view->OnClicked, this, &AvatarSelector::Select);
    views[0]->Initialize(character);
    views[1]->Initialize(pet);
    Mark(views[0].get());
}

void AvatarSelector::UpdateAvatars(const EntityItemData& character, const EntityItemData& pet) {
    views[0]->UpdateEntity(character);
    views[1]->UpdateEntity(pet);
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
