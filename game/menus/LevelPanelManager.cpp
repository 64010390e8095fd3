#include "game/menus/LevelPanelManager.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/ContentList.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/menus/LevelPanel.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/AdvancedCarousel.h"

COMPONENT(LevelPanelManager)
void LevelPanelManager::Describe(Fields& f) {
    FIELDS(levelPanelPrefab, levelPanelContainer, carousel, heights);
    SHOW(_selectedIndex);
}

// ---- the levels ----

bool LevelPanelManager::IsValidIndex(int index) const { return _levelList && index >= 0 && index < int(_levelList->levels.size()); }
LevelInfoSO* LevelPanelManager::GetLevelInfo(int index) const { return _levelList ? EntryAt(_levelList->levels, index) : nullptr; }

static int MaxStars(const LevelInfoSO& level) { return level.starConfig ? level.starConfig->MaxStars() : 3; }
static bool IsUnlocked(int index) { return PlayerManager::Instance && PlayerManager::Instance->IsLevelUnlocked(index); }
static int StarsOf(int index) { return PlayerManager::Instance ? PlayerManager::Instance->GetLevelStars(index) : 0; }
bool LevelPanelManager::IsSelectedLevelUnlocked() const { return IsUnlocked(_selectedIndex); }
const LevelInfoSO* LevelPanelManager::FirstLocked() const {
    int index = 0;
    while (IsUnlocked(index)) index++;
    return GetLevelInfo(index);
}
int LevelPanelManager::Newest() const {
    const LevelInfoSO* next = FirstLocked();
    int newest = -1;
    for (int i = int(_levelList->levels.size()) - 1; i >= 0; i--) {
        const LevelInfoSO* level = GetLevelInfo(i);
        if (!level || StarsOf(i) > 0) continue;
        const bool isUnlocked = IsUnlocked(i);
        if (isUnlocked ? !level->IsFree() : level == next && level->CanAfford()) return i;
        if (isUnlocked) newest = i;
    }
    return newest;
}

// ---- the panels ----

void LevelPanelManager::BuildPanels(int initialSelection) {
    ClearPanels();
    if (!_levelList) _levelList = GameManager::Content().levelList;
    GameObject* parent = carousel ? carousel->gameObject : levelPanelContainer.get();
    if (!_levelList || !parent || !levelPanelPrefab) return;

    const int count = int(_levelList->levels.size());
    _selectedIndex = std::min(std::max(initialSelection, 0), count - 1);   // -1 without levels
    for (int i = 0; i < count; i++) {
        const LevelInfoSO* level = GetLevelInfo(i);
        if (!level) continue;
        auto panel = Instantiate(levelPanelPrefab.get(), parent)->GetComponent<LevelPanel>();
        if (!heights.empty()) panel->gameObject->SetLocalPosition({0, heights[size_t(i) % heights.size()]});
        panel->Setup(i, *level, IsUnlocked(i), i == _selectedIndex);
        panel->SetStars(StarsOf(i), MaxStars(*level));
        panel->OnClicked.Add(this, &LevelPanelManager::OnPanelClicked);
        panel->OnUnlockRequested.Add(this, &LevelPanelManager::OnPanelUnlockRequested);
        _panels.push_back(panel);
    }
    MarkNewest();
    if (!carousel) return;
    carousel->Rebuild();
    carousel->SetSelectedImmediate(_selectedIndex);
    // Subscribes only now: what the carousel reports while it is set up isn't the player's choice.
    _gliding = false;
    _heard.Add(carousel->OnCenteredChanged, this, &LevelPanelManager::OnCarouselCenteredChanged);
    _heard.Add(carousel->OnSnapStarted, this, &LevelPanelManager::OnCarouselSnapStarted);
    _heard.Add(carousel->OnSnapComplete, this, &LevelPanelManager::OnCarouselSnapEnded);
    _heard.Add(carousel->OnDragBeginEvent, this, &LevelPanelManager::OnCarouselDragBegun);
}

void LevelPanelManager::ClearPanels() {
    _heard.Clear();
    for (auto& panel : _panels) if (panel) Destroy(panel->gameObject);
    _panels.clear();
}

void LevelPanelManager::RefreshPanel(int index) {
    const LevelInfoSO* level = GetLevelInfo(index);
    if (!level || index >= PanelCount() || !_panels[size_t(index)]) return;
    for (int i = 0; i < PanelCount(); i++)                // the money was spent: other prices may be too high now
        if (_panels[size_t(i)]) _panels[size_t(i)]->ShowAffordable(GetLevelInfo(i)->CanAfford());
    MarkNewest();
    LevelPanel& panel = *_panels[size_t(index)];
    if (IsUnlocked(index)) return panel.SetUnlocked(StarsOf(index), MaxStars(*level), true);
    panel.Setup(index, *level, false, index == _selectedIndex);
    panel.SetStars(StarsOf(index), MaxStars(*level));
}

void LevelPanelManager::MarkNewest() {
    const int newest = Newest();
    for (int i = 0; i < PanelCount(); i++) if (_panels[size_t(i)]) _panels[size_t(i)]->MarkAsNew(i == newest);
}

// ---- which one is selected ----

void LevelPanelManager::SelectLevel(int index) {
    if (!IsValidIndex(index) || index == _selectedIndex) return;
    if (carousel) carousel->SnapToIndex(index, false);    // its snap event already chooses the level; `Choose` is for rows without a carousel
    Choose(index);
}

void LevelPanelManager::Stop() { if (carousel) carousel->StayAt(_selectedIndex); }

void LevelPanelManager::Choose(int index) {
    if (std::exchange(_selectedIndex, index) == index) return;
    UpdateSelectionVisuals();
    OnSelectionChanged(index);
}

void LevelPanelManager::OnCarouselCenteredChanged(int index) { if (!_gliding) Choose(index); }
void LevelPanelManager::OnCarouselSnapStarted(int index) {
    _gliding = true;
    Choose(index);
}

void LevelPanelManager::OnPanelUnlockRequested(int index) {
    SelectLevel(index);
    OnUnlockRequested(index);
}

void LevelPanelManager::UpdateSelectionVisuals() {
    for (int i = 0; i < PanelCount(); i++) if (_panels[size_t(i)]) _panels[size_t(i)]->SetSelected(i == _selectedIndex);
}
