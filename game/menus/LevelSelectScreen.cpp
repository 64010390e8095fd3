#include "game/menus/LevelSelectScreen.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/cards/LevelSelectExploitPanel.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/exploits/ExploitSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/menus/LevelBackgroundFX.h"
#include "game/menus/LevelDetails.h"
#include "game/menus/LevelPanelManager.h"
#include "game/menus/LevelSelectAnimations.h"
#include "game/menus/LevelUnlockService.h"
#include "game/menus/StartRun.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

static constexpr int EnteringNeighbours = 3;              // to each side of the selected level: the others are out of sight
static constexpr int SeenNeighbours = 2;                  // the neighbours to each side that one sees well

COMPONENT(LevelSelectScreen)
void LevelSelectScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(playButton, unlockButton, affordableGlow, prevButton, nextButton, panelManager, unlockService, animations, backgroundFX, details, exploitPanel, nextGoalText, prevNewMark,
           nextNewMark, selectSound, unlockSound, animatePanelsOnShow);
}

template <class T> static void FindPart(Ref<T>& part, const Component& screen) { if (!part) part = screen.GetComponentInChildren<T>(true); }

void LevelSelectScreen::Awake() {
    AnimatedUIScreen::Awake();
    FindPart(panelManager, *this);
    FindPart(unlockService, *this);
    FindPart(animations, *this);
    FindPart(backgroundFX, *this);
    FindPart(details, *this);

    struct Choice { Button* button; void (LevelSelectScreen::*click)(); };
    for (Choice c : {Choice{playButton.get(), &LevelSelectScreen::OnPlayClicked}, {unlockButton.get(), &LevelSelectScreen::OnUnlockClicked}, {prevButton.get(), &LevelSelectScreen::OnPrevClicked},
                     {nextButton.get(), &LevelSelectScreen::OnNextClicked}})
        if (c.button) c.button->onClick.Add(this, c.click);
    if (panelManager) {
        panelManager->OnSelectionChanged.Add(this, &LevelSelectScreen::OnSelectionChanged);
        // The player means the level that is described as his finger comes down.
        for (Button* button : {playButton.get(), unlockButton.get()}) if (button) button->onPress.Add(panelManager.get(), &LevelPanelManager::Stop);
    }
    if (unlockService) unlockService->OnLevelUnlocked.Add(this, &LevelSelectScreen::OnLevelUnlocked);
    if (animations) animations->CachePositions();
}

void LevelSelectScreen::OnEnable() {
    if (IRun* run = IRun::Current()) _heard.Add(run->Events.OnLevelsUnlocked, this, &LevelSelectScreen::HandleLevelsUnlocked);
}

void LevelSelectScreen::OnDisable() {
    AnimatedUIScreen::OnDisable();
    _heard.Clear();
}

void LevelSelectScreen::OnLanguageChanged() {
    ShowSelected();
    if (exploitPanel) exploitPanel->ShowDescription();
}

void LevelSelectScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    auto* player = PlayerManager::Instance.get();
    if (panelManager) panelManager->BuildPanels(player ? player->SelectedLevel() : 0);
    ShowSelected();
    if (exploitPanel) exploitPanel->PopulateExploits();
    if (!animations) return;
    animations->PlayShowAnimations();
    if (!panelManager || !animatePanelsOnShow) return;
    const std::span all(panelManager->Panels());
    const int first = std::max(panelManager->SelectedIndex() - EnteringNeighbours, 0), end = panelManager->SelectedIndex() + EnteringNeighbours + 1;
    animations->AnimatePanels(all.subspan(size_t(first), size_t(std::min(end, int(all.size())) - first)));
}

void LevelSelectScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    if (animations) animations->StopAndReset();
    if (auto* player = PlayerManager::Instance.get()) player->FlushSelectionIfDirty();
}

// Until the player leaves the map without a run, the card that he wants to use in the next level is kept for it.
void LevelSelectScreen::OnClose(const ScreenArgs&) {
    if (_runs || !ExploitOffer::ForNextLevel()) return;
    ExploitOffer::GiveBack();
    const UIScreen* below = UIManager::Instance ? UIManager::Instance->GetActiveScreen() : nullptr;
    if (!below || below->Id == ScreenNames::Loading) return;   // he leaves the menu, which asks when he is back
    if (ExploitSO* card = ExploitOffer::Undecided()) PlayerManager::Instance->StartRoutine(ExploitOffer::Make(card));
}

// ---- the selected level ----

void LevelSelectScreen::ShowSelected() {
    if (!panelManager) return;
    const int index = panelManager->SelectedIndex();
    const bool unlocked = panelManager->IsSelectedLevelUnlocked();
    if (playButton) playButton->gameObject->SetActive(unlocked);
    if (unlockButton) unlockButton->gameObject->SetActive(!unlocked);
    if (prevButton) prevButton->interactable = panelManager->IsValidIndex(index - 1);
    if (nextButton) nextButton->interactable = panelManager->IsValidIndex(index + 1);

    const LevelInfoSO* locked = panelManager->FirstLocked();
    SetText(nextGoalText, locked ? locked->AsGoal() : "");

    const int newest = panelManager->Newest();
    if (prevNewMark) prevNewMark->SetActive(newest >= 0 && newest < index - SeenNeighbours);
    if (nextNewMark) nextNewMark->SetActive(newest > index + SeenNeighbours);

    const LevelInfoSO* level = panelManager->GetLevelInfo(index);
    if (affordableGlow) affordableGlow->SetActive(!unlocked && level && level->CanAfford());
    if (!level) return;
    if (backgroundFX) backgroundFX->SetColorImmediate(level->color);
    if (details) details->Show(index, *level);
}

void LevelSelectScreen::OnSelectionChanged(int index) {
    if (auto* player = PlayerManager::Instance.get()) player->SetSelectedLevelUI(index);
    PlaySfx(selectSound.get());
    ShowSelected();
    if (animations) animations->PlayShowAnimations();
}

void LevelSelectScreen::OnPrevClicked() { panelManager->NavigateRelative(-1); }
void LevelSelectScreen::OnNextClicked() { panelManager->NavigateRelative(1); }

// ---- unlocking ----

void LevelSelectScreen::OnUnlockClicked() {
    if (panelManager && unlockService) unlockService->TryUnlock(panelManager->SelectedIndex(), panelManager->GetLevelInfo(panelManager->SelectedIndex()));
}

void LevelSelectScreen::OnLevelUnlocked(int index) {
    PlaySfx(unlockSound.get());
    panelManager->RefreshPanel(index);
    panelManager->SelectLevel(index);
    ShowSelected();
}

void LevelSelectScreen::HandleLevelsUnlocked() { StartRoutine(Rebuild()); }
Routine LevelSelectScreen::Rebuild() {
    co_await NextFrame();
    panelManager->BuildPanels(panelManager->SelectedIndex());
    ShowSelected();
}

// ---- starting a run ----

void LevelSelectScreen::OnPlayClicked() {
    if (!panelManager || !panelManager->IsSelectedLevelUnlocked()) return;
    PlayerManager::Instance->SetSelectedLevel(panelManager->SelectedIndex());
    _runs = true;
    StartRun(exploitPanel ? exploitPanel->SelectedExploit() : nullptr);
}
