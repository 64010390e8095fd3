#include "game/core/SettingsManager.h"
#include "engine/storage/storage.h"
#include "game/core/EventBus.h"
#include "game/core/Logger.h"

namespace {
const std::string SettingsFile = "settings.json";
constexpr float SettingsDelay = 0.5f;                     // seconds, so that the many changes of a moving slider are saved once
}

SettingsManager::SettingsData SettingsManager::_data;

void SettingsManager::SettingsData::Describe(Fields& f) { FIELDS(Version, MasterVolume, MusicVolume, SFXVolume, Vibration); }

// ---- reading ----

void SettingsManager::Load() {
    static const EventToken saved = OnSaved.Listen([](const std::string& name) {
        if (name != SettingsFile || !std::exchange(_tellsSaved, false)) return;
        OnSettingsSaved();
        EventBus::Instance().Publish(SettingsSavedEvent());
    });
    static const EventToken failed = OnSaveFailed.Listen([](const std::string& name, const std::string& reason) {
        if (name == SettingsFile) Logger::LogError("[SettingsManager] Save failed: " + reason);
    });

    _isLoaded = true;
    _data = SettingsData();
    bool isDamaged = false;
    auto isRecord = [&](const std::string& text) {
        SettingsData any;
        return FromJson(any, text) || (isDamaged = true, false);
    };
    if (auto text = ReadTextFile(SettingsFile, isRecord)) {
        if (!UpdateFromJson(_data, *text)) SaveTextFile(SettingsFile + ".damaged", *text);
        MigrateIfNeeded();
    } else {
        if (isDamaged) Logger::LogWarning("[SettingsManager] Load failed: the file is no record. Using defaults.");
        SaveTextFile(SettingsFile, ToJson(_data, true));
    }
    ApplyToSystems();
    EventBus::Instance().Publish(SettingsLoadedEvent());
}

void SettingsManager::MigrateIfNeeded() {
    if (_data.Version == CurrentVersion) return;
    if (_data.Version <= 1 && Approximately(_data.SFXVolume, 0)) _data.SFXVolume = _data.MasterVolume;   // version 1 had one volume for everything
    _data.Version = CurrentVersion;
    SaveTextFile(SettingsFile, ToJson(_data, true));
}

// ---- setting ----

bool SettingsManager::Change(float& volume, float value) {
    value = Clamp01(value);
    if (std::isnan(value) || Approximately(value, volume)) return false;
    volume = value;
    return true;
}

void SettingsManager::SetMasterVolume(float value) {
    if (!Change(Data().MasterVolume, value)) return;
    ApplyToSystems();
    EventBus::Instance().Publish(MasterVolumeChangedEvent{.Value = _data.MasterVolume});
    SaveSoon();
}

void SettingsManager::SetMusicVolume(float value) {
    if (!Change(Data().MusicVolume, value)) return;
    EventBus::Instance().Publish(MusicVolumeChangedEvent{.Value = _data.MusicVolume});
    SaveSoon();
}

void SettingsManager::SetSFXVolume(float value) {
    if (!Change(Data().SFXVolume, value)) return;
    EventBus::Instance().Publish(SFXVolumeChangedEvent{.Value = _data.SFXVolume});
    SaveSoon();
}

void SettingsManager::SetVibration(bool on) {
    if (std::exchange(Data().Vibration, on) == on) return;
    EventBus::Instance().Publish(VibrationChangedEvent{.Enabled = on});
    SaveSoon();
}

void SettingsManager::SaveSoon() {
    _tellsSaved = true;
    SaveTextFile(SettingsFile, ToJson(_data, true), SettingsDelay);
}
