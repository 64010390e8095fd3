#include "game/core/LocalizationManager.h"
#include "engine/platform/device.h"
#include "engine/scene/object.h"
#include "engine/storage/storage.h"
#include "engine/text/translation.h"
#include "game/core/Logger.h"
#include "game/core/SingleInstance.h"

COMPONENT(LocalizationManager)

static constexpr const char* LanguagePrefKey = "Localization.SelectedLanguage";

void LocalizationManager::Describe(Fields& f) { FIELDS(database, supportedLanguages); }

void LocalizationManager::Awake() {
    if (!BecomeInstance(this)) return;
    Translation::language++;
    if (!database) return Logger::LogWarning("[LocalizationManager] Localization database is not assigned!", "");

    database->OnLanguageChanged.Add(this, &LocalizationManager::StoreLanguage);
    if (!Preferences::Has(LanguagePrefKey)) {
        database->SetCurrentLanguage(LanguageOfCode(Device::language));
        Preferences::SetString(LanguagePrefKey, EnumName(database->CurrentLanguage()));
        Preferences::Save();
    } else if (auto chosen = EnumValue(NamesOf(SystemLanguage()), Preferences::GetString(LanguagePrefKey)))
        database->SetCurrentLanguage(SystemLanguage(*chosen));
}

void LocalizationManager::StoreLanguage() {
    Preferences::SetString(LanguagePrefKey, EnumName(database->CurrentLanguage()));
    Preferences::Save();
    Translation::language++;                              // texts with a key look it up again
    OnLanguageChanged.Raise();
}

void LocalizationManager::SetLanguage(SystemLanguage language) { if (database) database->SetCurrentLanguage(language); }
SystemLanguage LocalizationManager::GetLanguage() const { return database ? database->CurrentLanguage() : SystemLanguage::English; }
std::string LocalizationManager::Get(const std::string& key) const { return database ? database->Get(key) : key; }
std::string LocalizationManager::GetPlural(const std::string& key, int count) const { return database ? database->GetPlural(key, count) : key; }

std::vector<SystemLanguage> LocalizationManager::GetSupportedLanguages() const {
    if (!supportedLanguages.empty()) return supportedLanguages;
    if (database) return database->GetAllLanguages();
    return {SystemLanguage::English, SystemLanguage::Polish};
}
