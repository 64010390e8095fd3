// A tile for each upgrade, with its level.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class CanvasGroup;
struct UpgradeChangedEventArgs;

class UpgradeGridController final : public Component {
public:
    void Build();
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    Event<const std::string&> OnUpgradeTileClicked;       // passes the upgrade's id

    void OnEnable() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    void SetVisible(bool visible);
    void HandleTileClicked(const std::string& id) { OnUpgradeTileClicked(id); }
    void HandleUpgradeChanged(const UpgradeChangedEventArgs& change);

    Ref<GameObject> upgradeGridContainer;
    Ref<Template> upgradeItemPrefab;
    Ref<Template> gainEffect;                             // it appears on the tile of the bought upgrade. Its text says what the new level brings
    Ref<CanvasGroup> panelCanvasGroup;
    Subscriptions _heard;
};
