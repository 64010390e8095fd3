// What a developer can do to the game: the cheats behind the developer menu. Each does nothing when what it would change isn't there.
#pragma once
#include "engine/scene/routine.h"
#include "game/core/GameplayState.h"
#include <functional>

class Component;

struct DebugActions {
    // ---- the player ----
    static void AddCoins(int amount);
    static void AddGems(int amount);
    static void SetCoins(int amount);
    static void SetGems(int amount);
    static void UnlockAll();                              // unlocks characters, pets, their skins, and levels
    static void ResetProgress();
    static void DeleteSave();                             // deletes it here and in the cloud
    static void SetGodMode(bool on);
    static void AddFragments(int amount);
    static std::string TryFragmentUnlock();               // returns the result as a text

    // ---- the run ----
    static void SetLives(int lives);
    static void ForceGameOver();
    static void ForceLevelComplete();
    static void PauseGame();
    static void ResumeGame();
    static void SetGlobalSpeed(float speed);
    static void ActivateMagnet();
    static void ActivateShield(float duration);
    static void ActivateDoubleJump();
    static void ActivateAutoMode();
    static void SetGameMode(GameMode mode);               // changes the mode of this run, and of the next one
    static GameMode GetCurrentGameMode();

    // ---- ads and messages ----
    static void ResetAdLimits();
    static void TestAdOverlay(Component* host);           // `host` runs the routine that hides it
    static void TestToastSuccess();
    static void TestToastError();
    static void TestToastWarning();

    // ---- the rest ----
    static std::string GetDebugInfo();
    static void CheckForUpdate();
    static std::string GetAppUpdateInfo();
    [[noreturn]] static void ForceCrash();
    static void Try(const std::function<void()>& action); // logs an exception instead of passing it on
private:
    static Routine HideOverlayCoroutine(float seconds);
};
