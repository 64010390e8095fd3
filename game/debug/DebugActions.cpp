#include "game/debug/DebugActions.h"
#include "engine/base/format.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/ads/AdLoadingOverlay.h"
#include "game/ads/AdsManager.h"
#include "game/boot/AppUpdateManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/Note.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/profile/FragmentUnlockService.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ToastManager.h"
#include <numeric>

static PlayerManager* Player() { return PlayerManager::Instance.get(); }
static GameplayManager* Run() { return GameplayManager::Instance.get(); }
static IPlayerController* Runner() { return Run() ? Run()->GetPlayer() : nullptr; }

// ---- the player ----

void DebugActions::AddCoins(int amount) { if (Player()) Player()->Currency().AddCoins(amount); }
void DebugActions::AddGems(int amount) { if (Player()) Player()->Currency().AddGems(amount); }
void DebugActions::SetCoins(int amount) { if (Player()) Player()->Currency().SetCoins(amount); }
void DebugActions::SetGems(int amount) { if (Player()) Player()->Currency().SetGems(amount); }
void DebugActions::ResetProgress() { if (Player()) Player()->ResetPlayerData(); }
void DebugActions::SetGodMode(bool on) { if (Player()) Player()->SetGodMode(on); }

void DebugActions::UnlockAll() {
    if (!Player()) return;
    Try([] { Player()->UnlockAll(); });
    std::vector<int> levels(size_t(GameManager::Content().LevelCount()));
    std::iota(levels.begin(), levels.end(), 0);
    Try([&] { Player()->UnlockLevels(levels); });
    Player()->SavePlayerData();
    if (Run()) Run()->Events.RaiseLevelsUnlocked();
}

void DebugActions::DeleteSave() {
    if (Player()) Player()->DeletePlayerSave(true, true);
    Logger::LogInfo("[Debug] Player save deleted.", Tags::Debug);
}

void DebugActions::AddFragments(int amount) {
    auto* service = FragmentUnlockService::Instance.get();
    auto* config = service ? service->DefaultConfig() : nullptr;
    if (!config || !config->fragmentType) return;
    if (Player()) Player()->Currency().AddCurrency(config->fragmentType.get(), amount);
    Note(Tags::Debug, "[Debug] Added {0} fragments. Progress: {1}/{2}", amount, config->GetCurrentFragments(), config->requiredFragments);
}

std::string DebugActions::TryFragmentUnlock() {
    auto* service = FragmentUnlockService::Instance.get();
    if (!service) return "FragmentUnlockService not available.";
    const UnlockResult result = service->TryUnlock();
    if (!result.Success) return "Unlock failed: " + result.ErrorMessage;
    return Format("Unlocked {0}: {1}! Spent {2} fragments.", result.IsCharacter() ? "Character" : "Pet", result.UnlockedName, result.FragmentsSpent);
}

// ---- the run ----

void DebugActions::SetLives(int lives) { if (Run()) Run()->SetLives(lives); }
void DebugActions::ForceGameOver() { if (Run()) Run()->GameOver(); }
void DebugActions::ForceLevelComplete() { if (Run()) Run()->OnLevelComplete(); }
void DebugActions::PauseGame() { if (Run()) Run()->PauseGame(); }
void DebugActions::ResumeGame() { if (Run()) Run()->ResumeGame(); }
void DebugActions::SetGlobalSpeed(float speed) { if (Run()) Run()->SetGlobalMoveSpeed(speed); }
void DebugActions::ActivateMagnet() { if (Runner()) Runner()->EnableMagnet(true); }
void DebugActions::ActivateShield(float duration) { if (Runner()) Runner()->EnableShield(true, duration); }
void DebugActions::ActivateDoubleJump() { if (Runner()) Runner()->EnableDoubleJump(true); }
void DebugActions::ActivateAutoMode() { if (Runner()) Runner()->EnableAutoMode(true); }

void DebugActions::SetGameMode(GameMode mode) {
    if (Player()) Player()->SelectedGameMode = mode;
    if (Run()) Run()->CurrentGameMode = mode;
}
GameMode DebugActions::GetCurrentGameMode() { return Run() ? Run()->CurrentGameMode : Player() ? Player()->SelectedGameMode : GameMode::LevelRun; }

// ---- ads and messages ----

static void Toast(ToastManager::ToastType type, const char* message) { if (ToastManager::Instance) ToastManager::Instance->Show(message, type); }
void DebugActions::TestToastSuccess() { Toast(ToastManager::ToastType::Success, "Test success toast!"); }
void DebugActions::TestToastError() { Toast(ToastManager::ToastType::Error, "Test error toast!"); }
void DebugActions::TestToastWarning() { Toast(ToastManager::ToastType::Warning, "Test warning toast!"); }

void DebugActions::ResetAdLimits() {
    if (AdsManager::Instance) AdsManager::Instance->ResetAllAdLimits();
    Toast(ToastManager::ToastType::Success, "Ad limits & cooldowns reset!");
}

void DebugActions::TestAdOverlay(Component* host) {
    if (!AdLoadingOverlay::Instance) return Toast(ToastManager::ToastType::Error, "AdLoadingOverlay.Instance is null");
    AdLoadingOverlay::Instance->Show("Loading ad...");
    host->StartRoutine(HideOverlayCoroutine(3));
}

Routine DebugActions::HideOverlayCoroutine(float seconds) {
    co_await RealSeconds(seconds);
    if (AdLoadingOverlay::Instance) AdLoadingOverlay::Instance->Hide();
    Toast(ToastManager::ToastType::Success, "Ad overlay test complete!");
}

// ---- the rest ----

std::string DebugActions::GetDebugInfo() {
    if (!Player()) return "PlayerManager not available.";
    const std::string speed = Run() ? Format("{0:0.##}", Run()->GlobalMoveSpeed()) : "-";
    return Format("Coins: {0}\nGems: {1}\nGodMode: {2}\nSpeed: {3}\nMode: {4}", Player()->Currency().Coins(), Player()->Currency().Gems(),
                  Player()->GodMode() ? "ON" : "OFF", speed, EnumName(GetCurrentGameMode()));
}

void DebugActions::CheckForUpdate() {
    if (AppUpdateManager::Instance) AppUpdateManager::Instance->CheckForUpdate();
    else Logger::LogWarning("[DebugActions] AppUpdateManager not available.");
}
std::string DebugActions::GetAppUpdateInfo() {
    return AppUpdateManager::Instance ? AppUpdateManager::Instance->GetDebugInfo() : "AppUpdateManager not available.";
}

void DebugActions::ForceCrash() { throw std::runtime_error("[Debug] Manual crash for testing."); }

void DebugActions::Try(const std::function<void()>& action) {
    try { if (action) action(); }
    catch (const std::exception& e) { Logger::LogError(std::string("[Debug] ") + e.what()); }
}
