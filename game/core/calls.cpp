#include "game/core/calls.h"
#include "game/core/ServiceLocator.h"
#include "game/ui/IUIManager.h"

// Those without a body belong to managers that the game doesn't have yet.
void PlaySfx(const SoundEventSO*) {}
void PlaySfx(const std::string&) {}
void PlayMusic(const MusicTrackSO*) {}
void PlayMusic(const std::string&) {}
std::string Localize(const std::string& key) { return key; }
void Vibrate() {}
void SaveProfile() {}

void ShowScreen(const std::string& screenId, const ScreenArgs& args) { if (auto* screens = ServiceLocator::Get<IUIManager>()) screens->Show(screenId, args); }
void HideScreen(const std::string& screenId) { if (auto* screens = ServiceLocator::Get<IUIManager>()) screens->Hide(screenId); }
