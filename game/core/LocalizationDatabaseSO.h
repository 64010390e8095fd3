// Every text that a player reads, by key, with its translations and plural forms.
#pragma once
#include "engine/base/event.h"
#include "engine/base/format.h"
#include "engine/scene/assets.h"
#include <unordered_map>

// Languages as phones name them. Saved tables hold the numbers, preferences the names.
ENUM(SystemLanguage,
     Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English, Estonian, Faroese, Finnish,
     French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian,
     Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese,
     ChineseSimplified, ChineseTraditional, Hindi, Unknown)

SystemLanguage LanguageOfCode(std::string_view code);     // "pl"
std::string_view CodeOfLanguage(SystemLanguage language);

struct LocalizedText {
    SystemLanguage language = SystemLanguage::English;
    std::string text;
    void Describe(Fields& f);
};

struct LocalizedPlural {
    SystemLanguage language = SystemLanguage::English;
    std::string singular, plural;
    const std::string& GetText(int count) const { return count == 1 ? singular : plural; }
    void Describe(Fields& f);
};

// Authored as [KEY [[English "Ready"] [Polish "Gotowi"]]].
struct LocalizedEntry {
    std::string key;
    std::vector<LocalizedText> translations;
    std::vector<LocalizedPlural> plurals;
    const std::string& GetText(SystemLanguage language) const;      // without a text in that language, returns the English one, and without that, the key
    const std::string& GetPlural(SystemLanguage language, int count) const;
    void Describe(Fields& f);
};

struct LocalizedNumbers : NumberMarks {
    SystemLanguage language = SystemLanguage::English;
    void Describe(Fields& f);
};

class LocalizationDatabaseSO : public Asset {
public:
    std::vector<LocalizedNumbers> numbers;                // languages that aren't listed write them as English does
    std::vector<LocalizedEntry> entries;                  // after a change, InvalidateAllCaches has to be called
    Event<> OnLanguageChanged;

    SystemLanguage CurrentLanguage() const { return _currentLanguage; }
    void SetCurrentLanguage(SystemLanguage language);

    const std::string& Get(const std::string& key) const { return Get(key, _currentLanguage); }   // returns the key itself if it is unknown
    const std::string& Get(const std::string& key, SystemLanguage language) const;
    template <class... Args> std::string GetFormatted(const std::string& key, const Args&... args) const { return FillIn(Numbers(), Get(key), args...); }
    NumberMarks Numbers() const;                          // how numbers are written in the current language
    const std::string& GetPlural(const std::string& key, int count) const;
    bool Has(const std::string& key) const { return Find(key); }
    std::vector<SystemLanguage> GetAllLanguages() const;

    void LoadFromJson(const std::string& file);           // these use files in the data folder. What can't be read changes nothing
    void ExportToJson(const std::string& file) const;
    void InvalidateAllCaches();
    void Describe(Fields& f);
private:
    const LocalizedEntry* Find(const std::string& key) const;
    SystemLanguage _currentLanguage = SystemLanguage::English;
    mutable std::unordered_map<std::string, size_t> _index;
    mutable std::vector<SystemLanguage> _languages;
};
