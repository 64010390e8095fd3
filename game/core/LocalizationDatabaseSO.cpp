#include "game/core/LocalizationDatabaseSO.h"
#include "engine/storage/storage.h"
#include "engine/text/translation.h"
#include <algorithm>
#include <span>

ASSET(LocalizationDatabaseSO)

void LocalizedText::Describe(Fields& f) { FIELDS(language, text); }
void LocalizedPlural::Describe(Fields& f) { FIELDS(language, singular, plural); }
void LocalizedEntry::Describe(Fields& f) { FIELDS(key, translations, plurals); }
void LocalizedNumbers::Describe(Fields& f) { FIELDS(language, thousands, point, groupedFrom); }
void LocalizationDatabaseSO::Describe(Fields& f) { FIELDS(numbers, entries); }

// If a language is listed twice, the last entry counts.
template <class T> static const T* OfLanguage(const std::vector<T>& all, SystemLanguage language) {
    auto found = std::find_if(all.rbegin(), all.rend(), [&](auto& t) { return t.language == language; });
    return found == all.rend() ? nullptr : &*found;
}

const std::string& LocalizedEntry::GetText(SystemLanguage language) const {
    for (SystemLanguage l : {language, SystemLanguage::English})
        if (auto* t = OfLanguage(translations, l); t && !t->text.empty()) return t->text;
    return key;
}

const std::string& LocalizedEntry::GetPlural(SystemLanguage language, int count) const {
    for (SystemLanguage l : {language, SystemLanguage::English})
        if (auto* p = OfLanguage(plurals, l)) return p->GetText(count);
    return key;
}

const LocalizedEntry* LocalizationDatabaseSO::Find(const std::string& key) const {
    if (_index.empty())
        for (size_t i = 0; i < entries.size(); i++) if (!entries[i].key.empty()) _index[entries[i].key] = i;
    auto found = _index.find(key);
    return found == _index.end() ? nullptr : &entries[found->second];
}

void LocalizationDatabaseSO::SetCurrentLanguage(SystemLanguage language) {
    if (language == _currentLanguage) return;
    _currentLanguage = language;
    OnLanguageChanged.Raise();
}

const std::string& LocalizationDatabaseSO::Get(const std::string& key, SystemLanguage language) const {
    auto* entry = Find(key);
    return entry ? entry->GetText(language) : key;
}

const std::string& LocalizationDatabaseSO::GetPlural(const std::string& key, int count) const {
    auto* entry = Find(key);
    return entry ? entry->GetPlural(_currentLanguage, count) : key;
}

NumberMarks LocalizationDatabaseSO::Numbers() const {
    if (auto* found = OfLanguage(numbers, _currentLanguage)) return *found;
    return {};
}

std::vector<SystemLanguage> LocalizationDatabaseSO::GetAllLanguages() const {
    if (!_languages.empty()) return _languages;
    for (auto& entry : entries)
        for (auto& t : entry.translations) if (std::ranges::find(_languages, t.language) == _languages.end()) _languages.push_back(t.language);
    if (_languages.empty()) _languages.push_back(SystemLanguage::English);
    return _languages;
}

namespace {
struct LocalizationJsonWrapper {
    std::vector<LocalizedEntry> entries;
    void Describe(Fields& f) { FIELDS(entries); }
};
}

void LocalizationDatabaseSO::LoadFromJson(const std::string& file) {
    auto text = ReadTextFile(file);
    LocalizationJsonWrapper read;
    if (!text || !FromJson(read, *text) || read.entries.empty()) return;
    entries = std::move(read.entries);
    InvalidateAllCaches();
}

void LocalizationDatabaseSO::ExportToJson(const std::string& file) const { WriteTextFile(file, ToJson(LocalizationJsonWrapper{entries}, true)); }

void LocalizationDatabaseSO::InvalidateAllCaches() {
    _index.clear();
    _languages.clear();
    Translation::language++;                              // texts with a key look it up again
}

using LanguageCode = std::pair<std::string_view, SystemLanguage>;
static std::span<const LanguageCode> LanguageCodes() {
    using L = SystemLanguage;
    static constexpr LanguageCode codes[] = {
        {"af", L::Afrikaans}, {"ar", L::Arabic}, {"eu", L::Basque}, {"be", L::Belarusian}, {"bg", L::Bulgarian}, {"ca", L::Catalan},
        {"zh", L::Chinese}, {"cs", L::Czech}, {"da", L::Danish}, {"nl", L::Dutch}, {"en", L::English}, {"et", L::Estonian}, {"fo", L::Faroese},
        {"fi", L::Finnish}, {"fr", L::French}, {"de", L::German}, {"el", L::Greek}, {"he", L::Hebrew}, {"hu", L::Hungarian}, {"is", L::Icelandic},
        {"id", L::Indonesian}, {"it", L::Italian}, {"ja", L::Japanese}, {"ko", L::Korean}, {"lv", L::Latvian}, {"lt", L::Lithuanian},
        {"no", L::Norwegian}, {"nb", L::Norwegian}, {"nn", L::Norwegian}, {"pl", L::Polish}, {"pt", L::Portuguese}, {"ro", L::Romanian},
        {"ru", L::Russian}, {"sr", L::SerboCroatian}, {"hr", L::SerboCroatian}, {"sk", L::Slovak}, {"sl", L::Slovenian}, {"es", L::Spanish},
        {"sv", L::Swedish}, {"th", L::Thai}, {"tr", L::Turkish}, {"uk", L::Ukrainian}, {"vi", L::Vietnamese}, {"hi", L::Hindi}};
    return codes;
}

SystemLanguage LanguageOfCode(std::string_view code) {
    for (auto& [known, language] : LanguageCodes()) if (known == code) return language;
    return SystemLanguage::Unknown;
}

std::string_view CodeOfLanguage(SystemLanguage language) {
    for (auto& [code, known] : LanguageCodes()) if (known == language) return code;
    return "";
}
