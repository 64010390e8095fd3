// The player's settings on this phone, loaded on first use. Each change is published on the EventBus and saved automatically.
//
//     SettingsManager::SetMusicVolume(0.5f);
#pragma once
#include "engine/base/describe.h"
#include "engine/base/event.h"
#include "game/core/PlayerEvents.h"

struct SettingsLoadedEvent : IPlayerEvent {};
struct MasterVolumeChangedEvent : IPlayerEvent { float Value = 1; };
struct MusicVolumeChangedEvent : IPlayerEvent { float Value = 1; };
struct SFXVolumeChangedEvent : IPlayerEvent { float Value = 1; };
struct VibrationChangedEvent : IPlayerEvent { bool Enabled = true; };
struct SettingsSavedEvent : IPlayerEvent {};              // a change is on the disk

class SettingsManager {
public:
    static constexpr int CurrentVersion = 2;
    struct SettingsData {
        int Version = CurrentVersion;
        float MasterVolume = 1, MusicVolume = 1, SFXVolume = 1;
        bool Vibration = true;
        void Describe(Fields& f);
    };

    static void EnsureLoaded() { if (!_isLoaded) Load(); }
    static void Load();                                   // reads the settings again, and discards unsaved changes

    static float MasterVolume() { return Data().MasterVolume; }
    static float MusicVolume() { return Data().MusicVolume; }
    static float SFXVolume() { return Data().SFXVolume; }
    static bool Vibration() { return Data().Vibration; }
    static void SetMasterVolume(float value);             // volumes are clamped to 0 to 1
    static void SetMusicVolume(float value);
    static void SetSFXVolume(float value);
    static void SetVibration(bool on);

    static inline Event<> OnSettingsSaved;
    static inline void (*ApplyMasterVolume)(float value) = nullptr;   // set by the sound manager; called before the event is published

private:
    static SettingsData& Data() { EnsureLoaded(); return _data; }
    static void MigrateIfNeeded();
    static bool Change(float& volume, float value);
    static void ApplyToSystems() { if (ApplyMasterVolume) ApplyMasterVolume(_data.MasterVolume); }
    static void SaveSoon();

    static SettingsData _data;
    static inline bool _isLoaded = false, _tellsSaved = false;
};
