// Chooses the player's language, remembers the choice, and answers look-ups of texts by key.
#pragma once
#include "game/core/LocalizationDatabaseSO.h"

class LocalizationManager : public Component {
public:
    static inline Ref<LocalizationManager> Instance;
    Event<> OnLanguageChanged;                            // raised after the choice was stored

    Ref<LocalizationDatabaseSO> database;
    std::vector<SystemLanguage> supportedLanguages;       // offered to the player; empty: those that the texts have

    void SetLanguage(SystemLanguage language);
    SystemLanguage GetLanguage() const;
    std::string Get(const std::string& key) const;        // without a database, all three return the key
    template <class... Args> std::string GetFormatted(const std::string& key, const Args&... args) const { return database ? database->GetFormatted(key, args...) : key; }
    std::string GetPlural(const std::string& key, int count) const;
    std::vector<SystemLanguage> GetSupportedLanguages() const;

    void Awake() override;
    void Describe(Fields& f);
private:
    void StoreLanguage();
};
