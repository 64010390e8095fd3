#include "game/tutorial/TutorialLevelLauncher.h"
#include "engine/storage/storage.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/Logger.h"
#include "game/core/RunResult.h"
#include "game/core/TimeManager.h"
#include "game/core/calls.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

static void LeaveFor(const char* scene) {
    if (auto* screens = UIManager::Instance.get()) screens->HideAll();
    ShowScreen(ScreenNames::Loading, scene);
}

void TutorialLevelLauncher::LaunchTutorial() {
    IsTutorialRun = true;
    ExploitOffer::GiveBack();                             // the lesson isn't the level that the card is kept for
    Logger::LogInfo("[TutorialLevelLauncher] Launching tutorial level.", Tags::Tutorial);
    LeaveFor("Gameplay");
}

void TutorialLevelLauncher::ReplayTutorialFromSettings() {
    Logger::LogInfo("[TutorialLevelLauncher] Replay tutorial requested from settings.", Tags::Tutorial);
    LaunchTutorial();
}

// ---- what is remembered ----

bool TutorialLevelLauncher::IsTutorialCompleted() {
    auto* player = PlayerManager::Instance.get();
    return player ? player->IsTutorialCompleted(TUTORIAL_LEVEL_ID) : Preferences::GetInt(KeyOf(TUTORIAL_LEVEL_ID)) == 1;
}

void TutorialLevelLauncher::MarkTutorialCompleted() { Remember(TUTORIAL_LEVEL_ID); }

void TutorialLevelLauncher::Remember(const std::string& tutorialId) {
    if (auto* player = PlayerManager::Instance.get()) {
        player->MarkTutorialCompleted(tutorialId);
        SaveProfile();
    }
    Preferences::SetInt(KeyOf(tutorialId), 1);
    Preferences::Save();
}

void TutorialLevelLauncher::ResetTutorialCompletion() {
    Preferences::Delete(KeyOf(TUTORIAL_LEVEL_ID));
    Preferences::Save();
    Logger::LogInfo("[TutorialLevelLauncher] Tutorial completion reset.", Tags::Tutorial);
}

// ---- the end ----

void TutorialLevelLauncher::CompleteTutorialRun() {
    Logger::LogInfo("[TutorialLevelLauncher] Tutorial completed!", Tags::Tutorial);
    auto* run = GameplayManager::Instance.get();
    AnalyticsManager::LogTutorialComplete(run ? run->SessionRunTime() : 0);
    MarkTutorialCompleted();
    FinishAndGoToMenu();
}

void TutorialLevelLauncher::ExitTutorialRun() {
    Logger::LogInfo("[TutorialLevelLauncher] Exiting tutorial (not completed).", Tags::Tutorial);
    FinishAndGoToMenu();
}

void TutorialLevelLauncher::FinishAndGoToMenu() {
    ClearFlag();
    if (auto* run = GameplayManager::Instance.get()) run->EndRun(run->CollectResult(RunEnd::Quit, "quit"));   // pays what was collected
    if (auto* time = TimeManager::Instance.get()) time->ResetTimeScale();
    LeaveFor("MainMenu");
}
