#include "game/customise/UpgradeGridController.h"
#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/economy/UpgradeManager.h"
#include "game/store/UpgradeItemUI.h"
#include "game/uifx/UIScaleAnimator.h"

static constexpr float BoughtPunch = 1.12f, BoughtTime = 0.25f;

COMPONENT(UpgradeGridController)
void UpgradeGridController::Describe(Fields& f) { FIELDS(upgradeGridContainer, upgradeItemPrefab, gainEffect, panelCanvasGroup); }

void UpgradeGridController::OnEnable() {
    if (auto* upgrades = UpgradeManager::Instance.get()) _heard.Add(upgrades->OnUpgradeChanged, this, &UpgradeGridController::HandleUpgradeChanged);
}

void UpgradeGridController::SetVisible(bool visible) { if (panelCanvasGroup) panelCanvasGroup->SetVisible(visible); }

void UpgradeGridController::Build() {
    auto* upgrades = UpgradeManager::Instance.get();
    if (!upgradeGridContainer || !upgradeItemPrefab || !upgrades) return;
    DestroyChildren(upgradeGridContainer.get());
    for (const UpgradeDefinitionSO* upgrade : upgrades->GetAllDefinitions()) {
        if (upgrade->upgradeId.empty()) continue;
        const int level = upgrades->GetLevel(upgrade->upgradeId);
        auto tile = Instantiate(upgradeItemPrefab.get(), upgradeGridContainer.get())->GetComponent<UpgradeItemUI>();
        tile->Initialize(upgrade->upgradeId, level, GameManager::Content().GetUpgradeDisplayData(upgrade->upgradeId).icon, level > 0);
        tile->OnClicked.Add(this, &UpgradeGridController::HandleTileClicked);
    }
}

void UpgradeGridController::HandleUpgradeChanged(const UpgradeChangedEventArgs& change) {
    UpgradeItemUI* tile = nullptr;
    auto find = [&](UpgradeItemUI& t) { if (EqualsIgnoreCase(t.UpgradeId(), change.Id)) tile = &t; };
    if (upgradeGridContainer) ForEachInChildren<UpgradeItemUI>(*upgradeGridContainer, find);
    if (!tile) return Build();
    tile->SetLevel(change.NewLevel);
    tile->SetLocked(change.NewLevel <= 0);
    tile->gameObject->GetOrAddComponent<UIScaleAnimator>()->Punch(BoughtPunch, BoughtTime);
    const UpgradeDefinitionSO* upgrade = UpgradeManager::Instance->GetDefinition(change.Id);
    if (change.Added() <= 0 || !gainEffect || !upgrade) return;
    Instantiate(gainEffect.get(), tile->gameObject)->GetComponentInChildren<Text>()->text = upgrade->EffectInWords(change.NewLevel);
}
