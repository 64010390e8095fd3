// What chests hold, what breaks, and the card that a chest may give.
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/IUIManager.h"
#include "game/core/ServiceLocator.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/exploits/ExploitManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/exploits/ExploitScreenArgs.h"
#include "game/hazards/Destroyable.h"
#include "game/pickups/ChestRaritySO.h"
#include "game/pickups/DeathLootDropper.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "tests/game/setup.h"
#include "tests/test.h"
#include <map>

namespace {
const char* const TreasureContent = R"(
treasure-test-item {}
treasure-test-coin: CoinTypeSO { id: coin  worldPrefab: treasure-test-item }
treasure-test-shard: FragmentTypeSO { id: shard  worldPrefab: treasure-test-item }
treasure-test-xp: CoinTypeSO { id: xp }
treasure-test-card: ExploitSO { id: card }
treasure-test-chest: ChestRaritySO {
    rewards: [{ currency: treasure-test-coin  minAmount: 5  maxAmount: 5 } { currency: treasure-test-shard  minAmount: 7  maxAmount: 7 }
              { currency: treasure-test-coin  minAmount: 0  maxAmount: 0 } { currency: treasure-test-xp  minAmount: 90  maxAmount: 90 }]
    exploitDropTable: [{ weight: 9 } { exploit: treasure-test-card  weight: 0.1 }]
}
treasure-test-content: GameContentCatalogSO { exploitDatabase: ExploitDatabaseSO { exploits: [treasure-test-card] }  characterList: CharacterListSO {}  petList: PetListSO {} }
treasure-test-box { Destroyable { maxHealth: 3  destroyGameObject: no }  DeathLootDropper { lootConfig: treasure-test-loot } }
treasure-test-loot: ItemBurstConfigSO { items: [{ prefab: treasure-test-item }] }
)";
void LoadContent() { if (!Assets::Find<ChestRaritySO>("treasure-test-chest")) Assets::LoadText(TreasureContent, "treasure.txt"); }

// Shows nothing, but records the arguments of its calls.
struct CardScreens : Component, IUIManager {
    std::map<std::string, ScreenArgs> shown;
    void Show(const std::string& id, const ScreenArgs& args) override { shown[id] = args; }
    void Hide(const std::string& id, const ScreenArgs&) override { shown.erase(id); }
    bool HasScreen(const std::string&) const override { return true; }
};
COMPONENT(CardScreens)

struct OpenedTreasure {
    PlayerManager* profile;
    ExploitSO* card;
    CardScreens* screens = nullptr;
    explicit OpenedTreasure(bool withScreens = false, bool full = false) {
        LoadContent();
        profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
        profile->InitContent(Assets::Find<GameContentCatalogSO>("treasure-test-content"));
        card = Assets::Find<ExploitSO>("treasure-test-card");
        if (withScreens) ServiceLocator::Register<IUIManager>(screens = profile->gameObject->AddComponent<CardScreens>());
        while (full && profile->Exploits().AddToInventory(card)) {}
        ExploitOffer::Remember(card);
        profile->StartRoutine(ExploitOffer::Make(card));
    }
    ~OpenedTreasure() { World::Clear(); ServiceLocator::Clear(); Preferences::Delete("OfferedExploit"); }
    int Held() const { return profile->Exploits().InventoryCount(); }
};
}

TEST("a chest shows a part of each reward, and names what it may pay") {
    LoadContent();
    auto& chest = *Assets::Find<ChestRaritySO>("treasure-test-chest");
    struct { float ratio; int least, most; std::vector<int> counts; } rows[] = {
        {0.5f, 0, 30, {2, 4, 0}}, {1, 1, 30, {5, 7, 1}}, {10, 3, 30, {30, 30, 10}}, {0.1f, 3, 30, {3, 3, 3}}};
    for (auto& row : rows) {
        chest.burstVisualRatio = row.ratio;
        chest.burstMinVisualCount = row.least;
        chest.burstMaxVisualCount = row.most;
        std::vector<int> counts;
        for (auto& item : chest.BuildBurstItems()) counts.push_back(item.count);
        CHECK(counts == row.counts);
    }
    auto rewards = chest.EnumerateRewards(99);
    CHECK_EQUAL(rewards.size(), 2u);
    CHECK(rewards[0].kind == RewardKind::Coins);
    CHECK_EQUAL(rewards[0].amount, 5);
    CHECK_EQUAL(rewards[0].SourceId, "treasure-test-chest");
    CHECK(rewards[1].kind == RewardKind::Fragment && rewards[1].ItemId == "shard");

    CHECK(!ChestRewardRoller::Roll(&chest) && !ChestRewardRoller::Roll(nullptr));
    chest.exploitChance = 1;
    CHECK_EQUAL(ChestRewardRoller::Roll(&chest)->id, "card");
}

TEST("a card from a chest goes where the player says, and is remembered until then") {
    {   // no screen to ask on: it is kept
        OpenedTreasure offer;
        Wait(1.1);
        CHECK_EQUAL(offer.Held(), 1);
        CHECK(!ExploitOffer::Undecided());
    }
    {   // nor a free slot: it waits for the next start
        OpenedTreasure offer(false, true);
        Wait(1.1);
        CHECK_EQUAL(offer.Held(), 3);
        CHECK(ExploitOffer::Undecided() == offer.card);
    }
    for (bool install : {false, true}) {
        OpenedTreasure offer(true, install);
        auto* screens = offer.screens;
        Wait(3);
        CHECK(ExploitOffer::Undecided() == offer.card);
        auto choice = *screens->shown.at("ExploitReveal").As<ExploitRevealArgs>();
        CHECK(!choice.OnInjectNow);                       // there is no run
        (install ? choice.OnInstall : choice.OnDiscard)(offer.card);
        Frames(2);
        CHECK(!screens->shown.count("ExploitReveal"));
        if (install) {
            CHECK(ExploitOffer::Undecided() == offer.card);
            auto full = *screens->shown.at("ExploitOverflow").As<ExploitOverflowArgs>();
            full.OnResult({.Action = OverflowAction::Discard, .CoinsReceived = 50});
            Frames(2);
        }
        CHECK(screens->shown.empty() && !ExploitOffer::Undecided());
        CHECK_EQUAL(offer.Held(), install ? 3 : 0);
    }
}

TEST("each card without an answer is offered again") {
    OpenedTreasure offer(true);
    ExploitOffer::Remember(offer.card);                   // another treasure had the same one
    Wait(3);
    offer.screens->shown.at("ExploitReveal").As<ExploitRevealArgs>()->OnDiscard(offer.card);
    Frames(2);
    CHECK(ExploitOffer::Undecided() == offer.card);
}

TEST("a destroyable breaks once and drops its loot once") {
    struct Count : Thing { int broken = 0, drops = 0; void Break() { broken++; } void Drop() { drops++; } } count;
    LoadContent();
    auto* box = Instantiate(Assets::Find<Template>("treasure-test-box"));
    auto health = box->GetComponent<Destroyable>();
    health->OnDestroyed.Add(&count, &Count::Break);
    box->GetComponent<DeathLootDropper>()->OnLootDropped.Add(&count, &Count::Drop);
    struct { int damage, left; } hits[] = {{0, 3}, {-1, 3}, {2, 1}, {5, 0}, {1, 0}};
    for (auto& hit : hits) {
        health->TakeDamage(hit.damage);
        CHECK_EQUAL(health->CurrentHealth(), hit.left);
    }
    CHECK_EQUAL(count.broken, 1);
    CHECK_EQUAL(count.drops, 1);
    CHECK(!box->ActiveSelf());
    box->SetActive(true);
    CHECK(!health->IsDestroyed() && health->CurrentHealth() == 3);
    health->SetMaxHealth(0, true);
    health->TakeDamage(1);
    CHECK(count.broken == 2 && count.drops == 2);
    World::Clear();
}
