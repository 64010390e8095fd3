// Texts by key, in the player's language.
#include "game/core/LocalizationManager.h"
#include "engine/scene/object.h"
#include "engine/storage/storage.h"
#include "tests/test.h"
#include <filesystem>

TEST("texts: the language, else English, else the key") {
    using L = SystemLanguage;
    auto* texts = Assets::Create<LocalizationDatabaseSO>("test-texts");
    texts->entries = {{"HELLO", {{L::English, "Hello {0}"}, {L::Polish, "Witaj {0}"}}, {{L::English, "coin", "coins"}, {L::Polish, "moneta", "monety"}}},
                      {"HALF", {{L::English, "half"}, {L::Polish, ""}}, {}}, {"BAD", {{L::English, "{0"}}, {}}, {"NONE", {}, {}}};
    texts->SetCurrentLanguage(L::Polish);
    const std::pair<std::string, const char*> cases[] = {
        {texts->GetFormatted("HELLO", 50), "Witaj 50"}, {texts->Get("HALF"), "half"}, {texts->Get("NONE"), "NONE"}, {texts->Get("MISSING"), "MISSING"},
        {texts->GetFormatted("BAD", 1), "{0"}, {texts->GetPlural("HELLO", 1), "moneta"}, {texts->GetPlural("HELLO", -1), "monety"}, {texts->GetPlural("HALF", 2), "HALF"}};
    for (auto& [found, expected] : cases) CHECK_EQUAL(found, expected);
}

TEST("the chosen language is remembered, and a broken choice changes nothing") {
    auto folder = std::filesystem::temp_directory_path() / "bitsprint-language-test";
    SetDataFolder(folder.string());
    auto* texts = Assets::Create<LocalizationDatabaseSO>("more-texts");
    auto start = [&] {
        auto* holder = new GameObject("languages");
        holder->SetActive(false);
        auto* manager = holder->AddComponent<LocalizationManager>();
        manager->database = texts;
        holder->SetActive(true);
        return manager;
    };
    auto* first = start();
    first->SetLanguage(SystemLanguage::Polish);
    CHECK_EQUAL(Preferences::GetString("Localization.SelectedLanguage"), "Polish");
    Destroy(first->gameObject);
    texts->SetCurrentLanguage(SystemLanguage::German);
    start();
    CHECK(texts->CurrentLanguage() == SystemLanguage::Polish);
    Destroy(LocalizationManager::Instance->gameObject);
    Preferences::SetString("Localization.SelectedLanguage", "polish");
    texts->SetCurrentLanguage(SystemLanguage::English);
    start();
    CHECK(texts->CurrentLanguage() == SystemLanguage::English);
    Preferences::Delete("Localization.SelectedLanguage");
    Preferences::Flush();
    std::filesystem::remove_all(folder);
}
