// The choice of a level: which one is selected, and what unlocking one costs.
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/economy/CurrencyManager.h"
#include "game/menus/LevelPanel.h"
#include "game/menus/LevelPanelManager.h"
#include "game/menus/LevelSelectAnimations.h"
#include "game/menus/LevelUnlockService.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"
#include "game/uifx/UIHoverPunch.h"
#include "tests/game/analytics.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
constexpr const char* Levels = R"(
    select-gem: GemTypeSO { id: gem }
    select-content: GameContentCatalogSO { levelList: LevelListSO { levels: [
        LevelInfoSO { levelName: one }  LevelInfoSO { levelName: two }  LevelInfoSO { levelName: three }
        LevelInfoSO { id: fourth  levelName: four  price: 100 }  LevelInfoSO { levelName: five  price: 2  currency: select-gem }
    ] } }
    select-managers { PlayerManager  GameManager { contentCatalog: select-content }  @ui: ui-manager {} }
)";

// Level 1 is the first one.
struct LevelMenu {
    PlayerManager* player;
    UIManager* screens;
    std::string said;
    std::vector<EventToken> heard;
    LevelMenu() {
        UseGameAssets();
        [[maybe_unused]] static const bool once = (Assets::LoadText(Levels, "levels.txt"), true);
        Instantiate(Assets::Find<Template>("select-managers"));
        player = PlayerManager::Instance.get();
        screens = UIManager::Instance.get();
        Open();
    }
    void Open() {
        screens->Show(ScreenNames::LevelSelect);
        Frames(2);
    }
    template <class T> T* Part() const { return screens->GetScreen<UIScreen>(ScreenNames::LevelSelect)->GetComponentInChildren<T>(); }
    int Selected() const { return Part<LevelPanelManager>()->SelectedIndex() + 1; }
    void Select(int level) {
        Part<LevelPanelManager>()->SelectLevel(level - 1);
        Wait(2);
    }
    static Button* Find(const char* name) {               // nullptr when there is no active one
        for (Button* b : FindAll<Button>()) if (b->gameObject->name == name) return b;
        return nullptr;
    }
    void Tap(const char* button) {
        Button* found = Find(button);
        CHECK(found);
        if (found) found->Click();
    }
};
}

TEST("the player's selected level isn't changed by events of the carousel while it scrolls there") {
    LevelMenu m;
    CHECK_EQUAL(m.Selected(), 1);
    m.Select(3);
    CHECK_EQUAL(m.player->SelectedLevel(), 2);
    m.screens->Show(ScreenNames::Summary);                // over it, and back
    Wait(1);
    m.screens->Back();
    Wait(1);
    CHECK(m.Selected() == 3 && m.player->SelectedLevel() == 2);
    m.screens->HideAll();
    Wait(0.5);
    m.player->SetSelectedLevel(99);
    m.Open();
    CHECK_EQUAL(m.Selected(), 5);
}

TEST("scrolling selects only the level where it ends, and never goes beyond the last one") {
    LevelMenu m;
    auto heard = m.Part<LevelPanelManager>()->OnSelectionChanged.Listen([&](int index) { m.said += std::to_string(index + 1) + " "; });
    m.Select(4);
    m.Select(4);
    m.Select(6);
    m.Part<LevelPanelManager>()->NavigateRelative(-1);
    Wait(1);
    CHECK_EQUAL(std::exchange(m.said, ""), "4 3 ");
    for (bool pressed : {true, false, true, false}) {     // two quick presses
        Input::FeedKey("Left", pressed);
        Frames(1);
    }
    Wait(1);
    CHECK_EQUAL(m.said, "2 1 ");
}

TEST("a locked level is bought once, for its price, and only if the player confirms and can afford it") {
    LevelMenu m;
    auto& wallet = m.player->Currency();
    auto* service = m.Part<LevelUnlockService>();
    m.heard.push_back(service->OnLevelUnlocked.Listen([&](int index) { m.said += "unlocked " + std::to_string(index + 1) + " "; }));
    m.heard.push_back(service->OnUnlockFailed.Listen([&](int, const std::string& why) { m.said += why + " "; }));
    CHECK(m.Find("playButton") && !m.Find("unlockButton"));
    m.Select(4);
    CHECK(!m.Find("playButton") && m.Find("unlockButton"));

    wallet.AddCoins(99);
    m.Tap("unlockButton");
    Wait(0.3);                                            // a faster tap on the dialog is ignored
    CHECK_EQUAL(std::exchange(m.said, ""), "Not enough coin ");
    CHECK(!m.Find("confirmButton"));
    m.Tap("okButton");
    Wait(0.5);

    wallet.AddCoins(1);
    m.Tap("unlockButton");
    Wait(0.3);
    m.Tap("cancelButton");
    Wait(0.5);
    CHECK_EQUAL(wallet.Coins(), 100);
    CHECK(!m.player->IsLevelUnlocked(3));
    CHECK(m.said.empty());

    m.Tap("unlockButton");
    Wait(0.3);
    Button* yes = m.Find("confirmButton");
    wallet.TrySpend("coin", 1);                             // spent while the dialog was open
    yes->Click();
    CHECK_EQUAL(std::exchange(m.said, ""), "Not enough coin ");
    Wait(0.3);
    m.Tap("okButton");
    Wait(0.5);

    WithAnalytics told;
    wallet.AddCoins(101);
    m.Tap("unlockButton");
    Wait(0.3);
    yes = m.Find("confirmButton");
    yes->Click();
    yes->Click();
    CHECK_EQUAL(std::exchange(m.said, ""), "unlocked 4 ");
    CHECK(wallet.Coins() == 100 && m.player->IsLevelUnlocked(3));
    CHECK_EQUAL(told.All(), "currency_spent { currency_type=coin, amount=100, item_id=fourth, item_type=level }\n");
    CHECK(m.Find("playButton") && !m.Find("unlockButton"));
    Wait(1);

    wallet.AddGems(1);
    m.Select(5);
    m.Tap("unlockButton");
    CHECK_EQUAL(m.said, "Not enough gem ");
}

TEST("a finger that touches the selected level doesn't change its size") {
    UseGameAssets();
    Assets::LoadText("touched-level { LevelPanel UIHoverPunch }", "touched-level.txt");
    GameObject* level = Instantiate(Assets::Find<Template>("touched-level"));
    auto punch = level->GetComponent<UIHoverPunch>();
    for (bool selected : {true, false}) {
        level->GetComponent<LevelPanel>()->SetSelected(selected);
        punch->OnPointerEnter({});
        CHECK_EQUAL(punch->IsAnimating(), !selected);
    }
    Destroy(level);
}

TEST("the buttons slide to the place that a column gives them") {
    UseGameAssets();
    Assets::LoadText("sliding-buttons { Canvas LevelSelectAnimations { buttonsPanel: @panel }  @side { size: [100 400]  Column  @panel { size: [100 100] } } }",
                     "sliding-buttons.txt");
    GameObject* screen = Instantiate(Assets::Find<Template>("sliding-buttons"));
    screen->GetComponent<LevelSelectAnimations>()->CachePositions();
    screen->GetComponent<LevelSelectAnimations>()->PlayShowAnimations();
    Wait(1);
    CHECK(RectTransform::Of(screen->FindChild("side")->FindChild("panel"))->AnchoredPosition() == (Vec2{50, -200}));
    Destroy(screen);
}
