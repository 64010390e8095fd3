#include "game/customise/AvatarPreview.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/profile/EntityItemData.h"

COMPONENT(AvatarPreview)
void AvatarPreview::Describe(Fields& f) { FIELDS(iconImage, nameText, button); }
void AvatarPreview::Awake() {
    if (!button) button = GetComponent<Button>();
    if (button) button->onClick.Add(this, &AvatarPreview::OnPanelClicked);
}

void AvatarPreview::Initialize(const EntityItemData& data) {
    SetSelected(false);
    UpdateEntity(data);
}
void AvatarPreview::SetSelected(bool selected) { if (iconImage) iconImage->color = selected ? Color{1, 1, 1, 1} : Color{0.5f, 0.5f, 0.5f, 1}; }
void AvatarPreview::UpdateEntity(const EntityItemData& data) {
    if (iconImage) iconImage->sprite = data.icon;
    SetText(nameText, data.displayName);
}
