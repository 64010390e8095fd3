// Exploit cards on their screens: what a card shows, how it is revealed, sold, overwritten and taken along.
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/cards/ExploitCardView.h"
#include "game/cards/ExploitInventoryScreen.h"
#include "game/cards/ExploitOverflowScreen.h"
#include "game/cards/ExploitRevealEffects.h"
#include "game/cards/ExploitRevealScreen.h"
#include "game/cards/ExploitRevealVisualConfigSO.h"
#include "game/cards/ExploitSelectScreen.h"
#include "game/cards/ExploitSlot.h"
#include "game/cards/LevelSelectExploitPanel.h"
#include "game/cards/ModifierSelectScreen.h"
#include "game/cards/ModifierSlotUI.h"
#include "game/core/LocalizationDatabaseSO.h"
#include "game/economy/CurrencyManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/level/background/NightLights.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
struct Cards {
    ExploitManager* held;
    UIManager* screens;
    explicit Cards(const std::vector<std::string>& ids = {}) {
        UseGameAssets();
        [[maybe_unused]] static const bool once = (Assets::LoadText("cards-managers { PlayerManager  GameplayModifierManager  @ui: ui-manager {} }", "cards.txt"), true);
        Instantiate(Assets::Find<Template>("cards-managers"));
        PlayerManager::Instance->InitContent(Assets::Find<GameContentCatalogSO>("GameContentCatalog"));
        held = &PlayerManager::Instance->Exploits();
        held->LoadFromPlayerData(ids, 3);
        screens = UIManager::Instance.get();
    }
    ~Cards() { World::Clear(); }
    ExploitSO* Card(const char* id) const { return held->Database()->Get(id); }
    template <class T> T* Show(const char* id, const ScreenArgs& args = {}) const {
        screens->Show(id, args);
        Frames(2);
        return screens->GetScreen<T>(id);
    }
    static std::vector<ExploitSlot*> Slots(Component* screen) {
        std::vector<ExploitSlot*> all;
        screen->gameObject->GetComponentsInChildren(all);
        return all;
    }
    static Button* ButtonOf(Component* screen, const char* name) {
        std::vector<Button*> all;
        screen->gameObject->GetComponentsInChildren(all, true);
        return *std::ranges::find(all, name, [](Button* b) { return b->gameObject->name; });
    }
    static void Tap(ExploitSlot* slot) { slot->GetComponent<Button>()->Click(); }
};
using CardIds = std::vector<std::string>;
}

TEST("every exploit has its texts and its picture, and only uses modifiers that have an effect") {
    Cards c;
    LocalizationDatabaseSO* texts = Assets::Find<LocalizationDatabaseSO>("texts");
    auto isWritten = [&](const std::string& key) { return std::ranges::any_of(texts->entries, [&](auto& entry) { return entry.key == key; }); };
    for (auto* card : Assets::FindAll<ExploitSO>()) if (isWritten(card->nameKey)) CHECK(c.Card(card->id.c_str()) == card);   // or it can never be won
    CHECK(c.held->TotalCount() > 0);
    for (auto& card : c.held->Database()->exploits) {
        CHECK(card->icon);
        CHECK(!card->modifiers.empty());
        CHECK(isWritten(card->nameKey));
        CHECK(isWritten(card->descriptionKey));
        for (auto& modifier : card->modifiers) {
            CHECK(modifier && isWritten(modifier->descriptionKey));
            CHECK(modifier->type != GameplayModifierType::ExtraLife && modifier->type != GameplayModifierType::ShieldOnStart);
        }
    }
}

TEST("a theme has colours for every rarity, and for what is none") {
    ExploitColorThemeSO theme;
    CHECK(theme.GetRarityColor(ExploitRarity::Epic) == ExploitRarityPalette::Of(ExploitRarity::Epic).accent);
    CHECK(theme.GetRarityColor(ExploitRarity(7)) == theme.commonColor);
    CHECK(theme.GetRarityPalette(ExploitRarity(7)).rarity == ExploitRarity::Common);
    CHECK(theme.GetModifierColor(ModifierSentiment::Neutral) == theme.riskModifierColor);
}

TEST("a new card takes the place of the one that was tapped, whatever unknown ones lie between; only the first choice counts") {
    struct { CardIds held; int tapped; CardIds after; } rows[] = {
        {{"rocket", "big_brain", "superhero"}, 1, {"rocket", "superhero", "piggy_bank"}},
        {{"nobody", "rocket", "big_brain", "superhero"}, 1, {"nobody", "rocket", "superhero", "piggy_bank"}},
        {{"rocket", "rocket", "big_brain", "superhero"}, 0, {"rocket", "big_brain", "superhero", "piggy_bank"}},
    };
    for (auto& row : rows) {
        Cards c(row.held);
        int results = 0, slot = -1;
        ExploitOverflowArgs offer{.NewExploit = c.Card("piggy_bank"), .ExploitManager = c.held};
        offer.OnResult = [&](const OverflowResult& result) { results++; slot = result.OverwrittenSlotIndex; };
        auto* screen = c.Show<ExploitOverflowScreen>(ScreenNames::ExploitOverflow, offer);
        Wait(0.4);
        auto slots = c.Slots(screen);
        c.Tap(slots[2]);                                  // too soon: meant for the screen before
        CHECK_EQUAL(results, 0);
        Wait(0.5);
        c.Tap(slots[size_t(row.tapped)]);
        c.Tap(slots[0]);
        c.ButtonOf(screen, "discardButton")->Click();
        CHECK(c.held->GetInventoryIds() == row.after);
        CHECK_EQUAL(results, 1);
        CHECK_EQUAL(slot, row.tapped);
        CHECK_EQUAL(PlayerManager::Instance->Currency().Coins(), 0);
    }
    Cards c({"nobody", "none", "nothing", "nil"});        // unknown cards take no slot
    CHECK(!c.held->IsInventoryFull() && c.held->AddToInventory("rocket"));

    LogCatcher log("NewExploit in args is null");
    bool answered = false;
    ExploitOverflowArgs nothing{.NewExploit = {}, .ExploitManager = c.held, .OnResult = [&](const OverflowResult& result) { answered = result.CoinsReceived == 0; }};
    c.ButtonOf(c.Show<ExploitOverflowScreen>(ScreenNames::ExploitOverflow, nothing), "discardButton")->Click();
    CHECK(answered);                                      // or the caller would wait for ever
}

TEST("a slot that was empty, or isn't seen yet, shows a card like any other") {
    Cards c;
    auto* shelf = new GameObject("shelf");
    shelf->SetActive(false);
    auto slot = Instantiate(Assets::Find<Template>("exploit-slot"), shelf)->GetComponent<ExploitSlot>();
    auto border = slot->gameObject->FindChild("look/line")->GetComponent<Image>();
    slot->SetEmpty();
    slot->SetExploit(c.Card("rocket"), 0);
    shelf->SetActive(true);
    Frames(1);
    CHECK(border->color.a == 1 && !border->material);
}

TEST("the inventory shows every card, then free and locked slots; a sale pays once and leads back to the prompt") {
    Cards c({"rocket", "nobody", "big_brain"});
    auto* screen = c.Show<ExploitInventoryScreen>(ScreenNames::ExploitInventory);
    auto names = [&] {
        std::string all;
        for (auto* slot : c.Slots(screen)) all += slot->gameObject->name.substr(5) + " ";
        return all;
    };
    CHECK_EQUAL(names(), "0_rocket 1_big_brain Empty Locked Locked ");
    Button* sell = c.ButtonOf(screen, "discardButton");
    CHECK(!sell->interactable);
    Wait(0.5);
    c.Tap(c.Slots(screen)[0]);
    sell->Click();
    sell->Click();
    CHECK_EQUAL(PlayerManager::Instance->Currency().Coins(), 200);
    Frames(1);
    CHECK_EQUAL(names(), "0_big_brain Empty Empty Locked Locked ");
    Wait(1);
    CHECK_EQUAL(c.held->InventoryCount(), 2);

    c.held->LoadFromPlayerData({"rocket", "rocket", "big_brain", "superhero"}, 3);
    c.held->OnExploitAdded(nullptr);
    Frames(1);
    CHECK_EQUAL(names(), "0_rocket 1_rocket 2_big_brain 3_superhero Locked Locked ");

    ExploitManager other(c.held->Database());
    screen->Initialize(&other);
    Frames(1);
    CHECK_EQUAL(names(), "Empty Empty Empty Locked Locked ");
}

TEST("a badge that flashes again before it has faded keeps its colour") {
    Cards c;
    auto card = Instantiate(Assets::Find<Template>("exploit-card"))->GetComponent<ExploitCardView>();
    card->Populate(c.Card("superhero"));
    auto badge = card->GetComponentInChildren<Text>();
    const Color rest = badge->color;
    for (int i = 0; i < 2; i++, Wait(0.1)) card->PlayRarityBadgeFlash(1.1f, 0.1f, 2, 0.3f);
    Wait(0.5);
    CHECK(badge->color == rest);
}

TEST("a tap that selects a card makes it swell, and quick ones leave no card at a wrong size") {
    Cards c({"rocket", "big_brain"});
    auto slots = c.Slots(c.Show<ExploitInventoryScreen>(ScreenNames::ExploitInventory));
    auto size = [&](size_t i) { return slots[i]->gameObject->LocalScale().x; };
    Wait(0.5);
    c.Tap(slots[0]);
    Wait(0.09);
    const float swollen = size(0);
    Wait(0.5);
    const float selected = size(0);
    CHECK(swollen > selected + 0.03f && selected > 1);
    for (size_t i : {1, 0, 1, 0, 1}) c.Tap(slots[i]), Frames(2);
    Wait(0.5);
    CHECK_EQUAL(size(0), 1.f);
    CHECK_NEAR(size(1), selected, 0.03);
}

TEST("a reveal ends with a choice, sooner when it is skipped, and takes only one") {
    for (bool skips : {false, true}) {
        Cards c;
        int chosen = 0;
        ExploitRevealArgs offer{.Exploit = c.Card("superhero"), .OnInstall = [&](ExploitSO* card) { chosen += card->id == "superhero"; }, .OnInjectNow = {}, .OnDiscard = {}};
        auto* screen = c.Show<ExploitRevealScreen>(ScreenNames::ExploitReveal, offer);
        Button* install = c.ButtonOf(screen, "installButton");
        install->Click();
        CHECK_EQUAL(chosen, 0);
        if (skips) screen->SkipRevealToInteractive();
        else CHECK_NEAR(SecondsUntil([&] { return install->interactable; }), 2.9, 0.3);
        Wait(1);                                          // lines that hadn't come yet do
        auto card = screen->GetComponentInChildren<ExploitCardView>();
        CHECK_EQUAL(card->ModifierEntryCount(), 6);       // a divider before each line
        for (int i = 0; i < 6; i++) CHECK_EQUAL(card->GetModifierEntry(i)->GetComponent<CanvasGroup>()->alpha, 1.f);
        CHECK(!c.ButtonOf(screen, "injectButton")->gameObject->ActiveSelf());
        install->Click();
        install->Click();
        CHECK_EQUAL(chosen, 1);
    }
}

TEST("the next card is revealed in full while the last one still leaves") {
    Cards c;
    const ExploitRevealArgs offer{.Exploit = c.Card("superhero"), .OnInstall = [](ExploitSO*) {}, .OnInjectNow = {}, .OnDiscard = {}};
    auto card = c.Show<ExploitRevealScreen>(ScreenNames::ExploitReveal, offer)->GetComponentInChildren<ExploitCardView>();
    auto group = card->GetComponent<CanvasGroup>();
    const Vec3 place = card->gameObject->Position();
    for (ExploitFate fate : {ExploitFate::Kept, ExploitFate::ThrownAway}) {
        Wait(3.5);
        c.screens->Hide(ScreenNames::ExploitReveal, fate);
        Wait(0.2);
        c.Show<ExploitRevealScreen>(ScreenNames::ExploitReveal, offer);
        CHECK_EQUAL(group->alpha, 0);
        Wait(3.5);
        CHECK(card->gameObject->Position() == place && group->alpha == 1 && !group->ignoreParentGroups);
    }
}

TEST("the light of a reveal needs no card, and what flies out of it looks like its template") {
    Cards c;
    Assets::LoadText("card-spark { size: [9 9]  Image  Outline }", "spark.txt");
    auto* effects = RectTransform::Need(new GameObject("light"))->gameObject->AddComponent<ExploitRevealEffects>();
    ExploitRevealEffects::Parts parts;
    parts.rarityGlowImage = effects->gameObject->AddComponent<Image>();
    parts.uiBurstTemplate = Assets::Find<Template>("card-spark");
    effects->Initialize(Assets::Create<ExploitRevealVisualConfigSO>("plain-reveal"), parts);
    effects->Configure(c.Card("rocket"));
    effects->StartRarityGlowPulse();
    std::vector<Outline*> sparks;
    effects->gameObject->GetComponentsInChildren(sparks);
    CHECK_EQUAL(sparks.size(), 14u);
}

TEST("before a run the player takes a card along, or none") {
    for (bool clean : {false, true}) {
        Cards c({"rocket", "coin_printer"});
        bool runs = false;
        ExploitOffer::ShowExploitSelection([&] { runs = true; });
        Wait(0.5);
        auto* screen = c.screens->GetScreen<ExploitSelectScreen>(ScreenNames::ExploitSelect);
        Button* start = c.ButtonOf(screen, "startWithExploitButton");
        CHECK(!start->interactable);
        c.Tap(c.Slots(screen)[1]);
        (clean ? c.ButtonOf(screen, "playCleanButton") : start)->Click();
        CHECK(runs && c.held->InventoryCount() == (clean ? 2 : 1));
        CHECK(GameplayModifierManager::Active(GameplayModifierType::CoinMultiplier) == !clean);
    }
}

TEST("who has decided how to run can't decide again while the screen closes") {
    Cards c({"rocket"});
    std::string told;
    const ExploitSelectArgs choice{.ExploitManager = c.held, .OnExploitSelected = [&](ExploitSO*) { told += "card "; }, .OnPlayClean = [&] { told += "clean "; }};
    auto* screen = c.Show<ExploitSelectScreen>(ScreenNames::ExploitSelect, choice);
    Wait(0.5);
    c.ButtonOf(screen, "playCleanButton")->Click();
    c.Tap(c.Slots(screen)[0]);
    c.ButtonOf(screen, "startWithExploitButton")->Click();
    CHECK_EQUAL(told, "clean ");
}

TEST("the card that is chosen for a level stays chosen when others go, until it goes itself") {
    Cards c({"rocket", "big_brain", "superhero"});
    auto panel = Instantiate(Assets::Find<Template>("exploit-choice"), c.screens->gameObject)->GetComponent<LevelSelectExploitPanel>();
    panel->PopulateExploits();
    c.Tap(c.Slots(panel)[1]);
    c.held->DiscardExploit("rocket");
    panel->PopulateExploits();
    CHECK(panel->SelectedExploit() == c.Card("big_brain"));
    c.held->DiscardExploit("big_brain");
    panel->PopulateExploits();
    CHECK(!panel->SelectedExploit());
}

TEST("no rule is offered that changes nothing in this run, or takes away what the player's card gives") {
    using enum GameplayModifierType;
    Cards c;
    auto* rules = GameplayModifierManager::Instance.get();
    auto isOffered = [&](GameplayModifierType type) {     // with any cards
        const Sprite* icon = Assets::Find<ModifierDatabaseSO>("modifiers")->Get(type)->icon.get();
        bool seen = false;
        for (int i = 0; i < 150 && !seen; i++) {          // the rarest of them is on every ninth screen
            std::vector<Image*> pictures;
            c.Show<ModifierSelectScreen>(ScreenNames::ModifierSelect)->gameObject->GetComponentsInChildren(pictures, true);
            seen = std::ranges::any_of(pictures, [&](Image* picture) { return picture->sprite == icon; });
            c.screens->Hide(ScreenNames::ModifierSelect);
            Wait(0.5);
        }
        return seen;
    };
    CHECK(!isOffered(PetArmy) && !isOffered(GiantPet) && isOffered(DarkMode) && isOffered(NoDoubleJump) && isOffered(NoDash));
    PetData* pet = PlayerManager::Instance->GetPetData("Bit");
    CHECK(PlayerManager::Instance->Unlock(pet) && PlayerManager::Instance->Select(pet));
    (new GameObject("night"))->AddComponent<NightLights>();
    for (auto* card : {"cloud_steps", "rocket"}) rules->ApplyExploit(c.Card(card)->modifiers);
    CHECK(isOffered(PetArmy) && isOffered(GiantPet) && !isOffered(DarkMode) && !isOffered(NoDoubleJump) && !isOffered(NoDash));
}

TEST("chosen modifiers replace those chosen before, but not those of an exploit") {
    LogCatcher log("Screen '' not found");
    Cards c;
    auto* rules = GameplayModifierManager::Instance.get();
    auto rule = [&](const char* name) { return Ref<GameplayModifierSO>(Assets::Find<GameplayModifierSO>(name)); };
    rules->ApplyExploit({rule("more-coins")});
    CHECK(!rules->WouldChange({rule("more-coins")}) && rules->WouldChange({rule("more-coins"), rule("high-jump")}));
    CHECK(!rules->WouldChange({rule("more-coins"), rule("no-dash")}));   // only its drawback
    rules->Choose({rule("more-coins"), rule("no-dash")});
    rules->Choose({rule("big-head"), nullptr});
    CHECK(rules->ActiveModifiers() == std::vector<GameplayModifierSO*>({rule("more-coins").get(), rule("big-head").get()}));
    rules->ApplyExploit({rule("big-head")});              // a card used during a run, whose next level asks again
    rules->Choose({});
    CHECK(rules->Has(GameplayModifierType::BigHead));
    for (int i = 0; i < 20; i++) {                        // three cards, and none with a rule that is active already
        auto cards = Assets::Find<ModifierSelectionConfigSO>("rule-choice")->GenerateCards();
        CHECK_EQUAL(cards.size(), 3u);
        for (auto& card : cards) CHECK(!rules->Has(card.Positive->type));
    }

    bool runs = false;
    c.Show<ModifierSelectScreen>(ScreenNames::ModifierSelect);
    auto* screen = c.Show<ModifierSelectScreen>(ScreenNames::ModifierSelect, [&] { runs = true; });
    std::vector<ModifierSlotUI*> offered;
    screen->gameObject->GetComponentsInChildren(offered);
    CHECK_EQUAL(offered.size(), 3u);                      // not those of the first time as well
    c.ButtonOf(screen, "confirmButton")->Click();
    CHECK(!runs);                                         // the cards lie face down
    Wait(1.5);
    c.ButtonOf(screen, "confirmButton")->Click();
    CHECK(runs && rules->Has(GameplayModifierType::CoinMultiplier));

    Assets::LoadText("cards-no-choice: ModifierSelect { ModifierSelectScreen.selectionConfig: ModifierSelectionConfigSO {} }", "none.txt");
    runs = false;
    Instantiate(Assets::Find<Template>("cards-no-choice"), c.screens->gameObject)->GetComponent<ModifierSelectScreen>()->OnOpen([&] { runs = true; });
    CHECK(runs);                                          // without any choice, the run starts at once

    Assets::LoadText("cards-plain { ModifierSlotUI { iconTemplate: cards-plain-icon } }  cards-plain-icon { Image }", "plain.txt");
    auto plain = Instantiate(Assets::Find<Template>("cards-plain"))->GetComponent<ModifierSlotUI>();
    plain->Initialize(rule("no-dash").get());
    CHECK(plain->GetComponentInChildren<Image>()->sprite == rule("no-dash")->icon);
}
