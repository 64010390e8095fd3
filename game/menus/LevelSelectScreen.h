// Where the player chooses a level: he turns the row of them, unlocks one for its price, and runs it.
#pragma once
#include "engine/base/event.h"
#include "game/ui/AnimatedUIScreen.h"

class Button;
class LevelBackgroundFX;
class LevelDetails;
class LevelPanelManager;
class LevelSelectAnimations;
class LevelSelectExploitPanel;
class LevelUnlockService;
class SoundEventSO;
class Text;

class LevelSelectScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnShow() override;
    void OnHide(const ScreenArgs& args) override;
    void OnClose(const ScreenArgs& args) override;
    void OnLanguageChanged() override;
    void Describe(Fields& f);
private:
    void ShowSelected();                                  // updates all that depends on the selected level
    void OnPlayClicked();
    void OnUnlockClicked();
    void OnPrevClicked();
    void OnNextClicked();
    void OnSelectionChanged(int index);
    void OnLevelUnlocked(int index);
    void HandleLevelsUnlocked();
    Routine Rebuild();

    Ref<Button> playButton, unlockButton, prevButton, nextButton;
    // Found among the children where they are missing:
    Ref<LevelPanelManager> panelManager;
    Ref<LevelUnlockService> unlockService;
    Ref<LevelSelectAnimations> animations;
    Ref<LevelBackgroundFX> backgroundFX;
    Ref<LevelDetails> details;
    Ref<LevelSelectExploitPanel> exploitPanel;
    Ref<GameObject> affordableGlow;                       // it shines behind `unlockButton` while the player can pay
    Ref<Text> nextGoalText;                               // names the first locked level
    Ref<GameObject> prevNewMark, nextNewMark;             // they mark the arrow that leads to a new level out of sight
    Ref<SoundEventSO> selectSound, unlockSound;
    bool animatePanelsOnShow = true;
    bool _runs = false;                                   // the map closes as a run begins
    Subscriptions _heard;                                 // the run's events, while the screen is shown
};
