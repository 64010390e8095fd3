#include "game/store/UpgradeItemUI.h"
#include "engine/base/format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/store/ProductEntry.h"

COMPONENT(UpgradeItemUI)
void UpgradeItemUI::Describe(Fields& f) { FIELDS(iconImage, titleText, levelText, lockOverlay, canvasGroup, button, lockedAlpha); }

void UpgradeItemUI::Awake() {
    if (!button) button = GetComponent<Button>();
    if (button) button->onClick.Add(this, &UpgradeItemUI::Click);
}

void UpgradeItemUI::Initialize(const std::string& upgradeId, int level, Sprite* icon, bool unlocked) {
    _upgradeId = upgradeId;
    if (iconImage) {
        iconImage->sprite = icon;
        iconImage->gameObject->SetActive(icon);
    }
    SetText(titleText, UpgradeName(upgradeId));
    SetLevel(level);
    SetLocked(!unlocked);
}

void UpgradeItemUI::SetLevel(int level) { SetText(levelText, level > 0 ? Format("Lv {0}", level) : "---"); }

void UpgradeItemUI::SetLocked(bool locked) {
    _isLocked = locked;
    if (lockOverlay) lockOverlay->SetActive(locked);
    if (canvasGroup) canvasGroup->alpha = locked ? lockedAlpha : 1;
}
