// Texts by key, in the player's language.
#include "game/core/LocalizationManager.h"
#include "game/core/LocalizationText.h"
#include "engine/scene/object.h"
#include "engine/storage/storage.h"
#include "engine/ui/text.h"
#include "tests/damage.h"
#include "tests/game/setup.h"
#include "tests/test.h"
#include <filesystem>
#include <unistd.h>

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

TEST("new texts show at once") {
    UseGameAssets();
    auto* manager = (new GameObject("languages"))->AddComponent<LocalizationManager>();
    manager->database = Assets::Create<LocalizationDatabaseSO>("new-texts");
    auto* label = (new GameObject("label"))->AddComponent<Text>();
    label->key = "HELLO";
    CHECK_EQUAL(label->Shown(), "HELLO");
    manager->database->entries = {{"HELLO", {{SystemLanguage::English, "Hello"}}, {}}};
    manager->database->InvalidateAllCaches();
    CHECK_EQUAL(label->Shown(), "Hello");
}

TEST("of a downloaded text table all readable entries are used, and a damaged one changes nothing") {
    SetDataFolder("/dev/shm/bitsprint-texts-test-" + std::to_string(getpid()));   // in memory, to be fast
    auto* texts = Assets::Create<LocalizationDatabaseSO>("outside-texts");
    texts->entries = {{"A", {{SystemLanguage::English, "one {0}"}, {SystemLanguage::Polish, "jeden"}}, {{SystemLanguage::English, "coin", "coins"}}}, {"B", {}, {}}};
    texts->ExportToJson("texts.json");
    const std::string whole = ReadTextFile("texts.json").value_or("");
    SeededRandom dice(5);
    for (int round = 0; round < 1000; round++) {
        WriteTextFile("texts.json", Damaged(whole, dice));
        texts->LoadFromJson("texts.json");
        CHECK(!texts->entries.empty());
        for (auto* key : {"A", "B", ""}) texts->GetFormatted(key, 3);
    }
    std::filesystem::remove_all(DataFolder());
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

TEST("a text component follows the language, with its arguments") {
    auto folder = std::filesystem::temp_directory_path() / "bitsprint-label-test";
    SetDataFolder(folder.string());
    Assets::LoadText("label-texts: LocalizationDatabaseSO { numbers: [[Polish \" \" \",\" 5]]"
                    " entries: [[PRICE [[English \"{0} costs {1:N0}\"] [Polish \"{0} kosztuje {1:N0}\"]]] [COINS [] [[English coin coins]]]] }", "texts.txt");
    auto* label = (new GameObject("label"))->AddComponent<LocalizationText>();
    auto* shown = label->gameObject->AddComponent<Text>();
    label->SetKey("PRICE");
    CHECK_EQUAL(shown->text, "PRICE");                    // there is no manager yet

    auto* holder = new GameObject("languages");
    holder->SetActive(false);
    auto* manager = holder->AddComponent<LocalizationManager>();
    manager->database = Assets::Find<LocalizationDatabaseSO>("label-texts");
    holder->SetActive(true);
    manager->SetLanguage(SystemLanguage::English);
    Frames(1);
    label->SetArgs(std::string("Gem"), 12000);
    CHECK_EQUAL(shown->text, "Gem costs 12,000");
    manager->SetLanguage(SystemLanguage::Polish);
    CHECK_EQUAL(shown->text, "Gem kosztuje 12 000");
    label->SetKey("COINS");
    label->SetPluralCount(2);
    CHECK_EQUAL(shown->text, "coins");
    shown->text = "coin";                                 // as a pool does that puts everything back
    label->SetEnabled(false);
    label->SetEnabled(true);
    CHECK_EQUAL(shown->text, "coins");
    Preferences::Delete("Localization.SelectedLanguage");
    Preferences::Flush();
    std::filesystem::remove_all(folder);
}
