// What the player is paid: for runs, by rewards, and with fragments.
#include "engine/scene/world.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/PlayerEvents.h"
#include "game/core/PoolManager.h"
#include "game/core/RunResult.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/RewardGrantService.h"
#include "game/economy/UpgradeManager.h"
#include "game/level/LevelSegment.h"
#include "game/pickups/FragmentPickup.h"
#include "game/profile/CharacterData.h"
#include "game/profile/FragmentUnlockService.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerManager.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
// Two and Three have a price and start out locked, while One has none, so the tests below begin
// with two characters to unlock. The pet list is empty on purpose: a config that targets pets
// finds nothing to unlock, however many fragments there are. On the road the coin has 0 beside it,
// against 1 for the fragment, so a coin there means the fragment was replaced.
const char* const Content = R"(
rewards-content: GameContentCatalogSO {
    characterList: CharacterListSO { characters: [CharacterData { characterName: One } CharacterData { characterName: Two  price: 9 } CharacterData { characterName: Three  price: 9 }] }
    petList: PetListSO { pets: [] }
}
rewards-shards: FragmentUnlockConfigSO { fragmentType: FragmentTypeSO { id: shard } }
rewards-pets: FragmentUnlockConfigSO { fragmentType: FragmentTypeSO { id: shard }  targetType: Pet }
rewards-service { FragmentUnlockService { defaultConfig: rewards-shards } }
rewards-shard { FragmentPickup { unlockConfig: rewards-shards }  CircleCollider }
rewards-coin { CurrencyPickup { currencyType: CoinTypeSO { id: coin } }  CircleCollider }
rewards-road { LevelSegment { spawnPoints: [{ config: SpawnPointSO { category: SpawnCategorySO {}  options: [[rewards-shard 1] [rewards-coin 0]] } }] } }
)";

// Declare it first in a test: locals are destroyed in reverse order, so listeners and other locals
// go before the destructor clears the world.
struct Player {
    PlayerManager& profile;
    Player() : profile(*(new GameObject("profile"))->AddComponent<PlayerManager>()) {
        // The text is loaded only if the catalog can't be found, so a later Player doesn't load it
        // again over the first.
        if (!Assets::Find<GameContentCatalogSO>("rewards-content")) Assets::LoadText(Content, "rewards.txt");
        profile.InitContent(Assets::Find<GameContentCatalogSO>("rewards-content"));
    }
    ~Player() { World::Clear(); }
    CurrencyManager& Wallet() const { return profile.Currency(); }
};
}

TEST("a run pays when it is over, not after each level") {
    Player p;
    IRun::OnResult({.end = RunEnd::LevelComplete, .runIsOver = false, .gems = 1, .baseCoins = 9, .coins = 10});
    CHECK_EQUAL(p.Wallet().Coins(), 0);
    // The payout follows coins, not baseCoins: 22 here, plus 5 from the next result, makes 27.
    // That next result pays although reports is false, and the gem of the unfinished run is never
    // added to the 3.
    IRun::OnResult({.end = RunEnd::GameOver, .gems = 3, .baseCoins = 20, .coins = 22});
    IRun::OnResult({.end = RunEnd::LevelComplete, .reports = false, .coins = 5});
    CHECK_EQUAL(p.Wallet().Coins(), 27);
    CHECK_EQUAL(p.Wallet().Gems(), 3);
}

TEST("each kind of reward reaches its place, and the summary counts it once") {
    Player p;
    // The upgrade reward needs a manager to hold its level, so this comes before the grant.
    auto* upgrades = p.profile.gameObject->AddComponent<UpgradeManager>();
    auto summary = RewardGrantService::Grant({
        {RewardKind::Coins, 50, "", ""}, {RewardKind::Coins, 0, "", ""}, {RewardKind::Gems, 2, "", ""}, {RewardKind::Fragment, 4, "", "shard"},
        {RewardKind::Fragment, 1, "", " "}, {RewardKind::Placement, 3, "", "ramp"}, {RewardKind::Upgrade, 2, "", "Magnet"}, {RewardKind::RemoveAds, 1, "", ""}, {RewardKind::None, 6, "shop", ""}});
    CHECK_EQUAL(p.Wallet().Coins(), 50);
    CHECK_EQUAL(p.Wallet().Gems(), 2);
    CHECK_EQUAL(p.Wallet().GetCurrency("shard"), 4);
    CHECK_EQUAL(p.profile.Placeables().GetCount("ramp"), 3);
    CHECK_EQUAL(upgrades->GetLevel("magnet"), 2);
    // Keys match in any case. The fragment total is 4 + 1 = 5, but the blank id gets no detail
    // entry, so only shard appears under fragment:shard. A reward of kind None is counted under
    // its own text, shop, and a bare id such as Magnet is not a key.
    struct { const char* key; int total; } totals[] = {{"COINS", 50}, {"gems", 2}, {"fragment", 5}, {"fragment:shard", 4}, {"placement", 3}, {"remove_ads", 1}, {"shop", 6}, {"upgrade:magnet", 2}, {"Magnet", 0}};
    for (auto& t : totals) CHECK_EQUAL(summary.TotalForKind(t.key), t.total);
    auto fragments = summary.GetDetailsForKind(RewardKind::Fragment);
    CHECK(fragments.size() == 1 && fragments["shard"] == 4);
    CHECK_EQUAL(RewardGrantService::Grant({}).ToString(), "GrantSummary(ByKind=0 kinds)");
}

TEST("enough fragments unlock a locked character, and nothing is paid for a refusal") {
    Player p;
    FragmentUnlockService* service = Instantiate(Assets::Find<Template>("rewards-service"))->GetComponent<FragmentUnlockService>();
    int progress = 0, ready = 0;
    auto heard = EventBus::Instance().SubscribeWithToken<PlayerEvents::PlayerFragmentProgressEvent>([&](auto& e) { progress = e.Current; });
    auto token = service->OnUnlockReady.Listen([&](auto&) { ready++; });

    // One short of the ten that an unlock costs, so progress is 9 / 10 and nothing is ready.
    p.Wallet().AddCurrency("shard", 9);
    CHECK_EQUAL(progress, 9);
    CHECK_EQUAL(ready, 0);
    CHECK_EQUAL(service->DefaultConfig()->GetProgress(), 0.9f);
    // The rows share one wallet and must stay in this order. The third adds 23 to 9, and its
    // refusal leaves all 32; the next two spend ten each, giving 22 and then 12. The last is
    // refused for want of a locked character, not of fragments. A null config is an error and
    // doesn't fall back to the default.
    struct { const FragmentUnlockConfigSO* config; int more; const char* error; int left, locked; } tries[] = {
        {nullptr, 0, "Missing config", 9, 2},
        {service->DefaultConfig(), 0, "Not enough fragments", 9, 2},
        {Assets::Find<FragmentUnlockConfigSO>("rewards-pets"), 23, "Nothing to unlock", 32, 2},
        {service->DefaultConfig(), 0, "", 22, 1},
        {service->DefaultConfig(), 0, "", 12, 0},
        {service->DefaultConfig(), 0, "Nothing to unlock", 12, 0}};
    for (auto& t : tries) {
        p.Wallet().AddCurrency("shard", t.more);
        UnlockResult result = service->TryUnlock(t.config);
        CHECK_EQUAL(result.ErrorMessage, t.error);
        // An empty error text stands for success, and only then is a character returned.
        CHECK_EQUAL(result.Success, !*t.error);
        CHECK_EQUAL(bool(result.UnlockedCharacter), result.Success);
        CHECK_EQUAL(p.Wallet().GetCurrency("shard"), t.left);
        CHECK_EQUAL(service->GetLockedCount(UnlockTargetType::Character), t.locked);
    }
    // The third call comes with 12 fragments, so the spending is announced before the last
    // character counts as unlocked.
    CHECK_EQUAL(ready, 3);                                // with 32, 22 and 12 fragments, while a character was locked
}

TEST("fragments on the road are replaced by coins once more of them couldn't unlock anything") {
    Player p;
    FragmentUnlockService* service = Instantiate(Assets::Find<Template>("rewards-service"))->GetComponent<FragmentUnlockService>();
    (new GameObject("pools"))->AddComponent<PoolManager>();
    LevelSegment* road = Instantiate(Assets::Find<Template>("rewards-road"))->GetComponent<LevelSegment>();
    int coins = 0;
    auto counted = CurrencyPickup::OnCoinSpawned.Listen([&](int amount) { coins += amount; });
    // Fills the same segment again and names what appeared. The count is reset first, and the
    // check demands either a fragment and no coin, or one coin and no fragment.
    auto placed = [&] {
        coins = 0;
        road->Initialize();
        CHECK_EQUAL(coins, road->GetComponentInChildren<FragmentPickup>() ? 0 : 1);
        return coins ? "coin" : "fragment";
    };
    CHECK_EQUAL(placed(), "fragment");
    // Two locked characters at ten each need 20, so at 19 one more fragment is still of use.
    p.Wallet().AddCurrency("shard", 19);
    CHECK_EQUAL(placed(), "fragment");
    p.Wallet().AddCurrency("shard", 1);                   // enough for both that are still locked
    CHECK_EQUAL(placed(), "coin");
    // Spends the 20 on both characters and stops at the first refusal. The wallet is then empty,
    // yet a coin is still placed, because nobody is left to unlock.
    while (service->TryUnlock().Success) {}
    CHECK_EQUAL(placed(), "coin");
}
