#include "game/core/calls.h"
#include "engine/platform/device.h"
#include "game/core/IPlayerManager.h"
#include "game/core/IUIManager.h"
#include "game/core/LocalizationManager.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SettingsManager.h"
#include "game/core/SoundManager.h"

void PlaySfx(const SoundEventSO* sound) { if (auto s = SoundManager::Instance) s->PlaySFX(sound); }
void PlaySfx(const std::string& soundId) { if (auto s = SoundManager::Instance) s->PlaySFX(soundId); }
void PlayMusic(const MusicTrackSO* track) { if (auto s = SoundManager::Instance) s->PlayMusic(track); }
void PlayMusic(const std::string& trackId) { if (auto s = SoundManager::Instance) s->PlayMusic(trackId); }
void StartMusicBeat() { if (auto s = SoundManager::Instance) s->StartBeat(); }
std::string Localize(const std::string& key) { return LocalizationManager::Instance ? LocalizationManager::Instance->Get(key) : key; }
std::string Localize(const std::string& key, const std::string& fallback) {
    std::string text = LocalizationManager::Instance ? LocalizationManager::Instance->Get(key) : "";
    return text.empty() ? fallback : text;
}
std::string LocalizeOr(const std::string& key, const std::string& fallback) {
    std::string text = Localize(key, fallback);
    return text == key ? fallback : text;
}
NumberMarks PlayersNumbers() {
    const auto* texts = LocalizationManager::Instance.get();
    return texts && texts->database ? texts->database->Numbers() : NumberMarks();
}

void Vibrate() { if (SettingsManager::Vibration()) Device::Vibrate(); }

void ShowScreen(const std::string& screenId, const ScreenArgs& args) { if (auto* screens = ServiceLocator::Get<IUIManager>()) screens->Show(screenId, args); }
void HideScreen(const std::string& screenId) { if (auto* screens = ServiceLocator::Get<IUIManager>()) screens->Hide(screenId); }
void SaveProfile() { if (auto* player = ServiceLocator::Get<IPlayerManager>()) player->SavePlayerData(); }
