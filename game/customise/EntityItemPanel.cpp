#include "game/customise/EntityItemPanel.h"
#include "engine/scene/object.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/customise/PreviewController.h"
#include "game/uifx/PriceTag.h"

COMPONENT(EntityItemPanel)
void EntityItemPanel::Describe(Fields& f) {
    FIELDS(iconImage, lockIcon, nameText, priceText, highlight, lockOverlay, selectButton, preview, centerAnimThreshold, centerIconColor, edgeIconColor,
           centerSkeletonColor, edgeSkeletonColor, smoothDimByDistance, lockedTintColor, iconInNativeSize);
    SHOW(index);
}

void EntityItemPanel::Awake() {
    if (!selectButton) selectButton = GetComponent<Button>();
    if (selectButton) selectButton->onClick.Add(this, &EntityItemPanel::OnButtonClicked);
}

void EntityItemPanel::SetupEntity(const EntityItemData& data) {
    const bool alive = _alive;
    SetAlive(false);
    _entityData = data;
    gameObject->name = data.entityName;
    SetText(nameText, data.displayName);
    if (iconImage) {
        iconImage->sprite = data.icon;
        iconImage->gameObject->SetActive(bool(data.icon));
        iconImage->color = IsUnlocked() ? edgeIconColor : lockedTintColor;
        if (iconInNativeSize) iconImage->SetNativeSize();
    }
    if (priceText) {
        priceText->Show({data.price, data.currency});
        priceText->gameObject->SetActive(!IsUnlocked());
    }
    if (lockOverlay) lockOverlay->SetActive(!IsUnlocked());
    if (lockIcon) lockIcon->gameObject->SetActive(!IsUnlocked());
    OnEntitySetup();
    SetAlive(alive && IsUnlocked());
}

void EntityItemPanel::SetSelected(bool selected) { if (highlight) highlight->SetActive(selected); }

void EntityItemPanel::Cheer() { if (preview) preview->Cheer(); }

// ---- in a carousel ----

void EntityItemPanel::OnCarouselUpdate(float nearness) {
    const bool isMiddle = nearness >= centerAnimThreshold;
    SetAlive(IsUnlocked() && isMiddle);
    if (!IsUnlocked()) return;
    const float light = smoothDimByDistance ? Clamp01(nearness) : float(isMiddle);
    if (iconImage) iconImage->color = Lerp(edgeIconColor, centerIconColor, light);
    if (preview) preview->SetColor(Lerp(edgeSkeletonColor, centerSkeletonColor, light));
}

void EntityItemPanel::SetAlive(bool alive) {
    if (!preview || alive == std::exchange(_alive, alive)) return;
    const bool drawn = alive && preview->ShowEntity(_entityData);
    if (!drawn) preview->Clear();
    if (iconImage) iconImage->gameObject->SetActive(!drawn && _entityData.icon);
}
