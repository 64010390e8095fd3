// Prices as texts, coins that fly to their counter, and the counters over the menus.
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/economy/PriceFormatter.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/TopBar.h"
#include "game/uifx/CurrencyFX.h"
#include "game/uifx/CurrencyRewardSequence.h"
#include "tests/game/setup.h"
#include "tests/test.h"

TEST("a price is the picture of its currency and a plain number") {
    struct { const char* id; int amount; const char* text; } byId[] = {
        {"coin", 1500, R"(<sprite name="icon_coin">1500)"}, {"COIN", -5, R"(<sprite name="icon_coin">0)"},
        {"Gem", 7, R"(<sprite name="icon_gem">7)"}, {"fragment", 3, "3"}, {"", -1, "0"}};
    for (auto& row : byId) CHECK_EQUAL(PriceFormatter::FormatWith(row.id, row.amount), row.text);

    struct { const char *id, *tag, *text; } byAsset[] = {
        {"gem", "", R"(<sprite name="icon_gem">12)"}, {"shard", "icon_xp", R"(<sprite name="icon_xp"> 12)"},
        {"shard", R"(<sprite name="odd" tint>)", R"(<sprite name="odd" tint> 12)"}};
    for (auto& row : byAsset) {
        GemTypeSO currency;
        currency.id = row.id;
        currency.tmpIconTag = row.tag;
        CHECK_EQUAL(PriceFormatter::FormatWith(&currency, 12), row.text);
    }
    CHECK_EQUAL(PriceFormatter::FormatWith(nullptr, 12), PriceFormatter::CoinWith(12));
}

TEST("the number of flying coins grows more slowly than the amount, up to a limit") {
    CurrencyRewardSequenceConfigSO config;
    struct { int awarded, seen; } rows[] = {{-1, 0}, {0, 0}, {1, 8}, {2, 9}, {3, 12}, {4, 15}, {5, 17}, {6, 19}, {7, 21}, {8, 23}, {9, 25}, {10, 26}, {11, 28}, {1 << 30, 28}};
    for (auto& row : rows) CHECK_EQUAL(config.ComputeVisualCount(row.awarded), row.seen);
    config.minVisualCoins = 30;
    CHECK_EQUAL(config.ComputeVisualCount(1), 30);

    UseGameAssets();
    CHECK_EQUAL(Assets::Find<CurrencyRewardSequenceConfigSO>("coin-pickup-flight")->ComputeVisualCount(1), 1);   // or each coin that is taken would cover the runner
}

namespace {
struct CoinFlight {
    GameObject* canvas;
    RectTransform *source, *counter;
    int credited = 0;
    CoinFlight() {
        UseGameAssets();
        canvas = new GameObject("Canvas");
        canvas->AddComponent<Canvas>();
        source = RectTransform::Need(new GameObject("source", canvas));
        counter = RectTransform::Need(new GameObject("counter", canvas));
    }
    ~CoinFlight() { World::Clear(); }
    void Play(int amount = 1) { CurrencyFX::PlayCoins(source, counter, amount, nullptr, nullptr, [this] { credited++; }); }
};
}

TEST("the callback of flying coins is called exactly once, however the flight ends") {
    struct { const char* when; void (*happens)(CoinFlight&); } ends[] = {
        {"they arrive", [](CoinFlight&) { Wait(1.1); }},
        {"coins are counted", [](CoinFlight&) { CurrencyFX::SettleAll(); }},
        {"modifiers are cleared", [](CoinFlight&) { (new GameObject)->AddComponent<GameplayModifierManager>()->Clear(); }},
        {"the canvas goes", [](CoinFlight& f) { Destroy(f.canvas); Frames(1); }},
        {"the canvas is switched off", [](CoinFlight& f) { f.canvas->SetActive(false); }}};
    for (auto& end : ends) {
        CoinFlight flight;
        Time::timeScale = 0;                              // a pause doesn't hold them up
        flight.Play();
        Wait(0.5);
        CHECK_EQUAL(flight.credited, 0);
        end.happens(flight);
        if (flight.credited != 1) FAIL(std::string("credited when ") + end.when);
        Wait(2);
        CurrencyFX::SettleAll();
        CHECK_EQUAL(flight.credited, 1);
        Time::timeScale = 1;
    }
    CoinFlight flight;                                    // without a visible flight, at once
    flight.Play(0);
    flight.counter = nullptr;
    flight.Play();
    CHECK_EQUAL(flight.credited, 2);
    CurrencyFX::PlayCoinsFromWorld({}, 5, nullptr, nullptr, nullptr, [&] { flight.credited++; });
    CHECK_EQUAL(flight.credited, 3);
}

TEST("a second component for flying coins removes itself alone, and the coins fly on") {
    CoinFlight flight;
    flight.Play();
    flight.canvas->AddComponent<CurrencyFX>();
    Frames(2);
    CHECK(flight.canvas->Alive() && !flight.canvas->GetComponent<CurrencyFX>());
    CHECK_EQUAL(flight.credited, 0);
}

TEST("the component for flying coins outlives the scene that it comes from") {
    UseGameAssets();
    Assets::LoadText("scene-with-coins { @effects { CurrencyFX } }  scene-without { @other {} }", "coin-scenes.txt");
    for (const char* scene : {"scene-with-coins", "scene-without"}) {
        World::LoadScene(scene);
        Frames(1);
        CHECK(CurrencyFX::Instance);
    }
    World::Clear();
}

TEST("sparks fly where the coins leave and where they arrive, wherever the effect has its particle systems") {
    CoinFlight flight;
    Assets::LoadText(R"(
        spark-flight: CurrencyRewardSequenceConfigSO { sourceBurst: spark-burst  targetBurst: spark-burst }
        spark-burst { @sparks { ParticleSystem { duration: 0.1  lifetime: 0.1 } } }
    )", "sparks.txt");
    Time::timeScale = 0;                                  // a pause doesn't hold them up
    CurrencyFX::PlayCoins(flight.source, flight.counter, 1, nullptr, Assets::Find<CurrencyRewardSequenceConfigSO>("spark-flight"));
    auto bursts = [] { return FindAll<ParticleSystem>().size(); };
    CHECK_EQUAL(bursts(), 1u);
    Wait(0.75);
    CHECK_EQUAL(bursts(), 0u);
    CHECK(Happens([&] { return bursts() == 1; }, 1));
    Time::timeScale = 1;
}

TEST("rewards that arrive together leave their counter in its old size, and flights are pooled") {
    CoinFlight flight;
    flight.counter->gameObject->SetLocalScale({2, 2, 2});
    flight.Play();
    Wait(0.1);
    flight.Play();
    float largest = 0;
    for (int i = 0; i < 100; i++) { Frames(1); largest = std::max(largest, flight.counter->gameObject->LocalScale().x); }
    CHECK_NEAR(largest, 2.3, 0.02);
    CHECK_EQUAL(flight.counter->gameObject->LocalScale().x, 2);
    size_t objects = flight.canvas->Children().size();
    flight.Play();
    CHECK_EQUAL(flight.canvas->Children().size(), objects);
}

namespace {
struct Bar {
    CurrencyManager* wallet;
    Ref<TopBar> bar;
    Bar() {
        UseGameAssets();
        wallet = &(new GameObject("profile"))->AddComponent<PlayerManager>()->Currency();
        wallet->SetCoins(100);
        auto* canvas = new GameObject("Canvas");
        canvas->AddComponent<Canvas>();
        bar = Instantiate(Assets::Find<Template>("TopBar"), canvas)->GetComponent<TopBar>();
        bar->OnShow();
    }
    ~Bar() { World::Clear(); TopBar::ClearPreSessionValuesStatic(); }
    int Coins() const { return std::atoi(bar->GetGoldTextRect()->GetComponent<Text>()->text.c_str()); }
};
}

TEST("the coin counter counts to what the wallet holds, once for changes that come together, and on from where it is") {
    Bar top;
    for (int i = 0; i < 3; i++) top.wallet->AddCoins(50);
    CHECK_EQUAL(top.Coins(), 100);
    Wait(0.2);
    int halfway = top.Coins();
    CHECK(halfway > 120 && halfway < 240);
    top.wallet->AddCoins(1000);
    for (int last = halfway, i = 0; i < 30; i++, last = top.Coins()) {
        Frames(1);
        CHECK(top.Coins() >= last && top.Coins() - last < 200);
    }
    CHECK_EQUAL(top.Coins(), 1250);
}

TEST("after a run the counter shows the old balance until the menu is visible again") {
    Bar top;
    TopBar::StorePreSessionValuesStatic();
    top.wallet->SetCoins(620);
    top.bar->OnShow();
    Wait(0.2);
    top.bar->gameObject->SetActive(false);                // a menu that was left at once
    top.bar->gameObject->SetActive(true);
    CHECK_EQUAL(top.Coins(), 620);
    top.bar->OnShow();
    CHECK_EQUAL(top.Coins(), 100);
    top.bar->TriggerPostSessionAnimation();
    Wait(0.25);
    CHECK_EQUAL(top.Coins(), 100);
    Wait(0.5);
    CHECK_EQUAL(top.Coins(), 620);
    top.bar->OnShow();                                    // only once
    CHECK_EQUAL(top.Coins(), 620);
}
