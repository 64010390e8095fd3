// The levels as a row of panels, one of which is selected: by a drag or a tap in the carousel, by the arrows, or by code.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class AdvancedCarousel;
class LevelInfoSO;
class LevelListSO;
class LevelPanel;
class Template;

class LevelPanelManager final : public Component {
public:
    void BuildPanels(int initialSelection);               // rebuilds them from the player's current profile
    void ClearPanels();
    void RefreshPanel(int index);                         // has to be called after its level was unlocked

    void SelectLevel(int index);
    void NavigateRelative(int delta) { SelectLevel(_selectedIndex + delta); }   // has no effect if there is no such level
    void Stop();                                          // a row that still runs stays at the selected level
    int SelectedIndex() const { return _selectedIndex; }
    bool IsSelectedLevelUnlocked() const;
    bool IsValidIndex(int index) const;
    LevelInfoSO* GetLevelInfo(int index) const;           // nullptr for an invalid index
    const LevelInfoSO* FirstLocked() const;               // nullptr if the player has unlocked all levels
    int Newest() const;                                   // the next to unlock if he can pay it, else the last bought or the first free one without stars; or -1

    const std::vector<Ref<LevelPanel>>& Panels() const { return _panels; }
    int PanelCount() const { return int(_panels.size()); }
    LevelListSO* LevelList() const { return _levelList.get(); }

    Event<int> OnLevelClicked, OnUnlockRequested, OnSelectionChanged;

    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    void Choose(int index);
    void OnCarouselCenteredChanged(int index);
    void OnCarouselSnapStarted(int index);
    void OnCarouselSnapEnded(int) { _gliding = false; }
    void OnCarouselDragBegun() { _gliding = false; }
    void OnPanelClicked(int index) { OnLevelClicked(index); }
    void OnPanelUnlockRequested(int index);
    void UpdateSelectionVisuals();
    void MarkNewest();

    Ref<Template> levelPanelPrefab;
    Ref<GameObject> levelPanelContainer;                  // the panels stand in it when there is no carousel
    Ref<AdvancedCarousel> carousel;
    std::vector<float> heights;                           // how far panels stand above the middle. The list is repeated when there are more panels

    Ref<LevelListSO> _levelList;
    int _selectedIndex = 0;
    std::vector<Ref<LevelPanel>> _panels;                 // in the order of the levels
    bool _gliding = false;                                // true while it moves to a level that is chosen already: those that it passes aren't chosen
    Subscriptions _heard;                                 // the carousel's events, only while the panels exist
};
