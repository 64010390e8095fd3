// The first run, which teaches the moves. A player who has finished it sees it again only when he chooses so in the settings.
#pragma once
#include "game/profile/PlayerProgress.h"

class TutorialLevelLauncher {
public:
    static constexpr const char* TUTORIAL_LEVEL_ID = PlayerProgress::TutorialLevelId;
    static inline bool IsTutorialRun = false;             // from its launch until the player leaves it

    static void LaunchTutorial();
    static void ReplayTutorialFromSettings();
    static void ClearFlag() { IsTutorialRun = false; }

    static bool IsTutorialCompleted();
    static void MarkTutorialCompleted();
    static void ResetTutorialCompletion();                // forgets it only on this phone: the profile keeps it
    static void Remember(const std::string& tutorialId);  // notes that the level or one of its tips is done
    static std::string KeyOf(const std::string& tutorialId) { return "Tutorial_" + tutorialId + "_Done"; }

    // Both lead to the menu.
    static void CompleteTutorialRun();
    static void ExitTutorialRun();
private:
    static void FinishAndGoToMenu();
};
