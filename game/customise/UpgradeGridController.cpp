#include "game/customise/UpgradeGridController.h"
#include "engine/ui/canvas.h"
#include "game/economy/UpgradeManager.h"

COMPONENT(UpgradeGridController)
void UpgradeGridController::Describe(Fields& f) { FIELDS(upgradeGridContainer, upgradeItemPrefab, panelCanvasGroup); }

void UpgradeGridController::OnEnable() {
    if (auto* upgrades = UpgradeManager::Instance.get()) _heard.Add(upgrades->OnUpgradeChanged, this, &UpgradeGridController::HandleUpgradeChanged);
}

void UpgradeGridController::SetVisible(bool visible) {
    if (!panelCanvasGroup) return;
    panelCanvasGroup->alpha = visible;
    panelCanvasGroup->interactable = panelCanvasGroup->blocksRaycasts = visible;
}

void UpgradeGridController::Build() {}
void UpgradeGridController::HandleUpgradeChanged(const std::string&, int, int) {}
