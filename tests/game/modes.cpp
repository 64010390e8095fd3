// The way to a run: the main menu, and the choice of a mode.
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/achievements/AchievementDatabaseSO.h"
#include "game/core/LocalizationDatabaseSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/menus/GameModeDefinitionSO.h"
#include "game/menus/GameModeScreen.h"
#include "game/menus/MainMenuScreen.h"
#include "game/menus/ModeCard.h"
#include "game/menus/ModeStatRow.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/AdvancedCarousel.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"
#include "game/uifx/UIDenyShake.h"
#include "tests/game/setup.h"
#include "tests/test.h"
#include <map>

namespace {
constexpr const char* Modes = R"(
    modes-content: GameContentCatalogSO { levelList: LevelListSO { levels: [
        LevelInfoSO { levelName: one }  LevelInfoSO { levelName: two }  LevelInfoSO { levelName: three  price: 5 }
    ] } }
    modes-runs: ModeStatDisplaySO { labelKey: runs }
    modes-screen: GameMode { GameModeScreen {
        defaultStartIndex: 7
        modeDefinitions: [
            GameModeDefinitionSO { mode: Modifiers }
            GameModeDefinitionSO { mode: Modifiers  usesDedicatedLevel: yes  dedicatedLevelIndex: 1  statsToDisplay: [modes-runs] }
            GameModeDefinitionSO { mode: LevelRun  requiresUnlock: yes  statsToDisplay: [modes-runs] }
            GameModeDefinitionSO { mode: Endless  usesRandomLevel: yes  requiresUnlock: yes  statsToDisplay: [modes-runs] }
        ]
    } }
    modes-list: UIScreenTypeListSO { screens: [
        { id: GameMode  prefabResourcePath: modes-screen }  { id: LevelSelect  prefabResourcePath: LevelSelect }  { id: Loading  prefabResourcePath: probe-loading }
    ] }
    probe-loading { fill  GameModeScreen }
    modes-managers { PlayerManager  GameplayModifierManager  GameManager { contentCatalog: modes-content }  @ui: ui-manager { UIManager.screenListSO: modes-list } }
)";

struct ModeMenu {
    PlayerManager* player;
    UIManager* screens;
    ModeMenu() {
        UseGameAssets();
        [[maybe_unused]] static const bool once = (Assets::LoadText(Modes, "modes.txt"), true);
        Instantiate(Assets::Find<Template>("modes-managers"));
        player = PlayerManager::Instance.get();
        screens = UIManager::Instance.get();
        Open();
    }
    void Open() {
        screens->HideAll();
        screens->Show(ScreenNames::GameMode);
        Wait(1);
    }
    template <class T> T* Part() const { return screens->GetScreen<GameModeScreen>(ScreenNames::GameMode)->GetComponentInChildren<T>(); }
    std::string Confirm(int card) {                       // the word on the button, and where it leads
        if (!screens->IsScreenActive(ScreenNames::GameMode)) Open();
        Part<AdvancedCarousel>()->SetSelectedImmediate(card);
        auto* button = Part<Button>();
        std::string word = button->GetComponentInChildren<Text>()->Shown();
        button->Click();
        Wait(0.5);
        return word + " -> " + screens->GetActiveScreen()->Id;
    }
};
}

TEST("each mode leads where its asset says, by the plain rules") {
    ModeMenu m;
    CHECK_EQUAL(m.Part<AdvancedCarousel>()->Count(), 3);  // one has no statistics of the player
    CHECK_EQUAL(m.Part<AdvancedCarousel>()->SelectedIndex(), 2);
    CHECK_EQUAL(m.Confirm(2), "Locked -> GameMode");
    auto shake = FindObject("lockOverlay")->GetComponentInParent<UIDenyShake>();   // only one of the cards has it
    CHECK(!shake->IsPlaying());
    m.Part<Button>()->Click();
    CHECK(shake->IsPlaying());
    CHECK(m.player->SelectedGameMode == GameMode::LevelRun);

    CHECK_EQUAL(m.Confirm(1), "Choose Level -> LevelSelect");
    m.screens->Back();
    Wait(0.5);
    CHECK_EQUAL(m.Part<AdvancedCarousel>()->SelectedIndex(), 1);   // still the player's choice

    auto* modifiers = GameplayModifierManager::Instance.get();
    GameplayModifierSO heavy;
    modifiers->Add(&heavy);
    CHECK_EQUAL(m.Confirm(0), "Play -> Loading");
    CHECK(m.player->SelectedGameMode == GameMode::Modifiers);
    CHECK(m.player->ModifiersEnabled);
    CHECK_EQUAL(m.player->SelectedLevel(), 1);
    CHECK_EQUAL(modifiers->UniqueModifiersUsed(), 0);

    m.player->SetDedicatedLevel({});
    const int chosen = m.player->SelectedLevel();
    m.player->UnlockLevel(2);
    m.Open();
    CHECK(!FindObject("lockOverlay"));
    CHECK_EQUAL(m.Confirm(2), "Play -> Loading");
    CHECK(m.player->SelectedGameMode == GameMode::Endless && !m.player->ModifiersEnabled);
    m.player->SetDedicatedLevel({});
    CHECK_EQUAL(m.player->SelectedLevel(), chosen);       // the selection on the map is unchanged
}

TEST("cards that still come in do so evenly when another one is chosen") {
    ModeMenu menu;
    menu.screens->HideAll();
    Wait(1);
    menu.screens->Show(ScreenNames::GameMode);
    Wait(0.05);
    auto* row = menu.Part<AdvancedCarousel>();
    row->SelectRelative(row->SelectedIndex() > 0 ? -1 : 1);
    std::vector<CanvasGroup*> cards;
    for (GameObject* card : row->gameObject->Children()) cards.push_back(&*card->GetComponent<CanvasGroup>());
    std::map<CanvasGroup*, float> seen;
    float jump = 0;
    for (int i = 0; i < 40; i++) {
        for (CanvasGroup* card : cards) if (float before = std::exchange(seen[card], card->alpha); i > 0) jump = std::max(jump, card->alpha - before);
        Frames(1);
    }
    CHECK(jump > 0 && jump < 0.3f);
}

TEST("statistics read as players do") {
    struct { StatDisplayFormat format; float raw, max; const char *suffix, *text; } cases[] = {
        {StatDisplayFormat::Number, 7.9f, 0, "", "7"}, {StatDisplayFormat::ProgressFraction, 5, 12, "", "5/12"},
        {StatDisplayFormat::Distance, 0, 0, "", "—"}, {StatDisplayFormat::Distance, 1234.6f, 0, "", "1235m"}, {StatDisplayFormat::Distance, 12, 0, " km", "12 km"},
        {StatDisplayFormat::Time, 0, 0, "", "—"}, {StatDisplayFormat::Time, 3599, 0, "", "59m 59s"}, {StatDisplayFormat::Time, 3600, 0, "", "1h 00m"},
        {StatDisplayFormat::Time, 61, 0, "", "1m 01s"}};
    for (auto& c : cases) {
        ModeStatDisplaySO display;
        display.format = c.format;
        display.valueSuffix = c.suffix;
        CHECK_EQUAL(GameModeScreen::FormatStatValue(c.raw, c.max, display), c.text);
    }
}

TEST("the numbers on a mode's card stay on one line beside their labels, also after years, in every language") {
    UseGameAssets();
    const auto& texts = *Assets::Find<LocalizationDatabaseSO>("texts");
    auto* canvas = new GameObject("canvas");
    canvas->AddComponent<Canvas>();
    ModeCard* card = Instantiate(Assets::Find<Template>("mode-card"), canvas)->GetComponent<ModeCard>();
    constexpr struct { const char *label, *value; } Longest[] = {{"MODE_STAT_TIME", "888h 48m"}, {"MODE_STAT_EARNED", "88888888"}, {"MODE_STAT_BEST", "188888 m"}};
    for (SystemLanguage language : texts.GetAllLanguages())
        for (auto& longest : Longest) {
            card->SetStats({{.Label = texts.Get(longest.label, language), .Value = longest.value}});
            Frames(2);
            GameObject* row = card->GetComponentInChildren<ModeStatRow>()->gameObject;
            const TextLayout &label = row->FindChild("labelText")->GetComponent<Text>()->Layout(), &value = row->FindChild("valueText")->GetComponent<Text>()->Layout();
            CHECK(value.Lines() == 1 && !value.CutOff() && !label.CutOff());
            CHECK(label.Size().x + value.Size().x < RectTransform::Of(row)->Width());
        }
}

TEST("the achievement for completing every level asks for as many as exist") {
    UseGameAssets();
    auto content = Assets::Find<GameContentCatalogSO>("GameContentCatalog");
    CHECK_EQUAL(Assets::Find<AchievementDatabaseSO>("achievements")->Get("whole_city")->threshold, content->LevelCount());
}

TEST("every goal fits the card of its mode, in every language") {
    UseGameAssets();
    const auto& texts = *Assets::Find<LocalizationDatabaseSO>("texts");
    Text* line = Instantiate(Assets::Find<Template>("mode-card"))->FindChild("nextAchievementText")->GetComponent<Text>();
    for (GameMode mode : {GameMode::LevelRun, GameMode::Endless, GameMode::Modifiers})
        for (auto& goal : *Assets::Find<AchievementDatabaseSO>("achievements")->GetAchievements(mode))
            for (SystemLanguage language : texts.GetAllLanguages()) {
                line->text = texts.Get(goal->nameKey, language) + ": " + texts.Get(goal->descriptionKey, language);
                if (line->Layout().CutOff()) FAIL("'" + line->text + "' doesn't fit");
            }
}

TEST("what moves in the main menu comes back to the place and the size that its template gives it") {
    UseGameAssets();
    Assets::LoadText("small-menu { Canvas MainMenuScreen { tapToPlayText: @call  buttonsPanel: @buttons }  @call { scale: [0.5 0.5] Text }"
                     "             @side { size: [100 400] Column  @buttons { size: [100 100] } } }", "small-menu.txt");
    auto menu = Instantiate(Assets::Find<Template>("small-menu"))->GetComponent<MainMenuScreen>();
    menu->OnShow();
    Wait(1);
    menu->OnHide({});
    CHECK_EQUAL(menu->gameObject->FindChild("call")->LocalScale().x, 0.5f);
    CHECK(RectTransform::Of(menu->gameObject->FindChild("side")->FindChild("buttons"))->AnchoredPosition() == (Vec2{50, -200}));
}
