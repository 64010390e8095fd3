// What products cost and pay, and how the catalogue finds them.
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/LocalizationDatabaseSO.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/Price.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/economy/UpgradeManager.h"
#include "game/profile/PlayerManager.h"
#include "game/store/BasePricingSO.h"
#include "game/store/CostStrategy.h"
#include "game/store/CurrencyBundlePanel.h"
#include "game/store/IAPManager.h"
#include "game/store/ProductCatalogSO.h"
#include "game/store/ProductInfoBuilder.h"
#include "game/store/ShopTagSO.h"
#include "game/store/StoreProductManager.h"
#include "game/store/StorePurchaseService.h"
#include "game/store/StoreScreen.h"
#include "game/ui/AdvancedCarousel.h"
#include "game/ui/UIManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <limits>

namespace {
const char* const Store = R"(
store-coin: CoinTypeSO { id: coin }
store-shard: FragmentTypeSO { id: shard }
store-heart: UpgradeDefinitionSO { upgradeId: Extra_Lives  maxLevel: 5 }
store-platform: PlaceableItemSO { itemId: platform }
store-coins: CurrencyRewardConfigSO { currencyAsset: store-coin  amount: 100 }
store-shards: CurrencyRewardConfigSO { currencyAsset: store-shard  amount: 0 }
store-oddity: CurrencyRewardConfigSO { currencyAsset: CoinTypeSO { id: Coin } }
store-platforms: PlacementRewardConfigSO { placeableItem: store-platform  amount: 2 }
store-hearts: UpgradeRewardConfigSO { definition: store-heart  levelsGranted: 3 }
store-nothing: UpgradeRewardConfigSO { }
store-no-ads: RemoveAdsRewardConfigSO { }
store-pack: CompositeRewardConfigSO { items: [store-coins store-platforms] }
store-test: GameContentCatalogSO { productCatalog: ProductCatalogSO { productAssets: [
    ProductEntrySO { id: Pack  rewardConfig: store-pack  tags: [ShopTagSO { tagId: new }] }
    ProductEntrySO { id: heart  rewardConfig: store-hearts  pricingProfile: StaticPricingSO { currency: store-coin } }
    ProductEntrySO { id: PACK }
] } }
)";

void LoadStore() { if (!Assets::Find<GameContentCatalogSO>("store-test")) Assets::LoadText(Store, "store.txt"); }

std::string Told(const std::vector<GrantedReward>& rewards) {
    std::string all;
    for (auto& r : rewards) all += std::string(IdOf(r.kind)) + " " + std::to_string(r.amount) + " " + r.ItemId + "<" + r.SourceId + "; ";
    return all;
}

std::string Ids(const std::vector<ProductEntry*>& entries) {
    std::string ids;
    for (auto* entry : entries) ids += entry->id + " ";
    return ids;
}
}

TEST("a price for each level: fixed, along a curve, growing, or from a table") {
    struct { int level, fixed, curve, growing, table; } rows[] = {
        {-4, 100, 100, 100, 100}, {1, 100, 100, 100, 100}, {2, 100, 111, 115, 150}, {3, 100, 122, 132, 225},
        {4, 100, 133, 152, 225}, {5, 100, 144, 175, 225}, {10, 100, 200, 352, 225}};
    StaticPricingSO fixed;
    CurvePricingSO curve;
    ExponentialPricingSO growing;
    TablePricingSO table;
    for (auto& row : rows) {
        CHECK_EQUAL(fixed.GetPrice(row.level), row.fixed);
        CHECK_EQUAL(curve.GetPrice(row.level), row.curve);
        CHECK_EQUAL(growing.GetPrice(row.level), row.growing);
        CHECK_EQUAL(table.GetPrice(row.level), row.table);
    }
    CHECK_EQUAL(growing.GetPrice(1000), std::numeric_limits<int>::max());
    growing.growthMultiplier = 0;
    CHECK_EQUAL(growing.GetPrice(2), 0);
    table.levelCosts.clear();
    CHECK_EQUAL(table.GetPrice(3), 0);

    struct { int base; float multiplier; int price; } factors[] = {
        {100, 1.5f, 150}, {100, -2, 100}, {100, NAN, 100}, {5, 0.5f, 2}, {7, 0.5f, 4}, {-5, 1, 0}, {2000000000, 2, std::numeric_limits<int>::max()}, {5, Infinity, 0}};
    for (auto& f : factors) {
        fixed.basePrice = f.base;
        fixed.globalMultiplier = f.multiplier;
        CHECK_EQUAL(fixed.GetPrice(1), f.price);
    }
}

TEST("a sale counts while it lasts, and only when it is cheaper") {
    StaticPricingSO hundred;
    constexpr int64_t Year2026 = 639'028'224'000'000'000;
    constexpr double Utc2026 = 1767225600;
    LoadStore();
    hundred.currency = Assets::Find<CurrencyTypeSO>("store-coin");
    struct { int sale; double at; int cost, discount; } rows[] =
        {{80, 0, 80, 20}, {120, 0, 100, 0}, {0, 0, 100, 0}, {80, -1, 100, 0}, {80, 60, 80, 20}, {80, 61, 100, 0}, {1, 0, 1, 99}};
    for (auto& row : rows) {
        ProductEntry entry{.pricingProfile = &hundred, .sale = SaleWindow{row.sale, Year2026, Year2026 + 600'000'000, ""}};
        CHECK_EQUAL(entry.GetCost(0, Utc2026 + row.at), row.cost);
        CHECK_EQUAL(entry.GetDiscountPercent(Utc2026 + row.at), row.discount);
    }
    CHECK_EQUAL(ProductEntry{}.GetCost(1), 0);
    CHECK_EQUAL(CostStrategyFactory::Build(nullptr)->GetCost(1), 0);

    hundred.basePrice = 8;
    ProductEntry half{.pricingProfile = &hundred, .sale = SaleWindow{7, 0, 0, ""}};
    CHECK_EQUAL(half.GetDiscountPercent(), 12);           // 12.5
    hundred.basePrice = 0;                                // usually free, but not in this sale
    CHECK(half.GetEffectiveSoftPrice() == 7 && half.GetDiscountPercent() == 0);
}

TEST("an upgrade is offered up to its cap, and a product only to players who meet its conditions") {
    LoadStore();
    TablePricingSO prices;
    prices.currency = Assets::Find<CurrencyTypeSO>("store-coin");
    ProductEntry heart{.id = "heart", .rewardConfig = Assets::Find<BaseRewardConfigSO>("store-hearts"),
                       .upgradeDefinition = Assets::Find<UpgradeDefinitionSO>("store-heart"), .pricingProfile = &prices};
    struct { int level, next, price; bool can; } rows[] = {{-5, 0, 100, true}, {0, 1, 100, true}, {1, 2, 150, true}, {4, 5, 225, true}, {5, 6, 225, false}};
    for (auto& row : rows) {
        UpgradeInfo next = heart.GetNextUpgrade(row.level);
        CHECK_EQUAL(next.nextLevel, row.next);
        CHECK_EQUAL(next.price, row.price);
        CHECK_EQUAL(next.canUpgrade, row.can);
        CHECK_EQUAL(next.cap, 5);
        CHECK_EQUAL(heart.CanPurchase(1, false, nullptr, row.level), row.can);
    }

    auto owns = [](const std::string& id) { return id == "pass"; };
    struct { PurchaseConditions needs; int playerLevel; bool hasNoAds, can; } conditions[] = {
        {{}, -1, false, false}, {{}, 0, false, true}, {{3, false, ""}, 2, true, false}, {{3, false, " "}, 3, true, true}, {{0, true, ""}, 9, false, false},
        {{0, false, "pass"}, 0, false, true}, {{0, false, "crown"}, 0, false, false}};
    for (auto& c : conditions) {
        CHECK_EQUAL(ProductEntry{.purchaseConditions = c.needs}.CanPurchase(c.playerLevel, c.hasNoAds, owns, 0), c.can);
        const ProductEntry plain{.minPlayerLevel = c.needs.minPlayerLevel, .requiresNoAds = c.needs.requiresNoAds, .requiresProductId = c.needs.requiresProductId};
        CHECK_EQUAL(plain.CanPurchase(c.playerLevel, c.hasNoAds, owns, 0), c.can);
    }

    ProductEntry pack{.rewardConfig = Assets::Find<BaseRewardConfigSO>("store-pack")};
    CHECK_EQUAL(pack.RewardAmount(), 100);
    CHECK_EQUAL(Told(pack.ExtraRewards()), "placement 2 platform<; ");
    CHECK(heart.ExtraRewards().empty());
}

TEST("what a reward pays as a product, and for an ad or achievement with another base value") {
    LoadStore();
    struct { const char* name; int baseValue; const char *asProduct, *atBase; } rows[] = {
        {"store-coins", 7, "coins 100 <; ", "coins 7 <; "},
        {"store-shards", 0, "fragment 1 shard<; ", "fragment 1 shard<; "},
        {"store-oddity", 5, "", ""},
        {"store-platforms", 0, "placement 2 platform<box; ", "placement 2 platform<; "},
        {"store-hearts", 0, "upgrade 3 Extra_Lives<; ", "upgrade 3 Extra_Lives<; "},
        {"store-nothing", 4, "upgrade 1 <; ", "upgrade 4 <; "},
        {"store-no-ads", 4, "remove_ads 1 <; ", ""},
        {"store-pack", 4, "coins 100 <; placement 2 platform<box; ", ""}};
    for (auto& row : rows) {
        auto config = Assets::Find<BaseRewardConfigSO>(row.name);
        CHECK_EQUAL(Told(config->Enumerate("box")), row.asProduct);
        CHECK_EQUAL(Told(config->EnumerateRewards(row.baseValue)), row.atBase);
    }
}

TEST("the catalogue finds products by id and upgrade, and raises an event when it changes") {
    LoadStore();
    auto content = Assets::Find<GameContentCatalogSO>("store-test");
    ProductCatalogSO& catalog = *content->productCatalog;
    CHECK_EQUAL(catalog.Products().size(), 3u);
    CHECK(catalog.Get("pack") == catalog.Products()[0].get());
    CHECK(catalog.Get("extra_lives") == catalog.Get("HEART"));
    CHECK(!catalog.Get("") && !catalog.Get("sword"));
    CHECK_EQUAL(catalog.Get("pack")->tags[0], "new");
    CHECK_EQUAL(Ids(catalog.AllUpgrades()), "heart ");
    CHECK_EQUAL(Ids(catalog.WhereReward(RewardKind::None)), "");
    CHECK_EQUAL(Ids(content->SoftCurrencyProducts()), "heart ");
    CHECK_EQUAL(content->GetProductForUpgrade(" EXTRA_lives")->id, "heart");

    int version = 0;
    auto token = catalog.OnCatalogVersionChanged.Listen([&](int v) { version = v; });
    auto before = catalog.CreateRuntimeSnapshot();
    ProductEntrySO sword;
    std::string error;
    struct { const char *id, *error; } adds[] = {{"  ", "Id empty"}, {" Heart ", "Duplicate id 'Heart'"}, {"Extra_lives", "Duplicate id 'Extra_lives'"}, {" Sword ", ""}};
    for (auto& add : adds) {
        sword.id = add.id;
        CHECK_EQUAL(catalog.TryAddProduct(&sword, error), !*add.error);
        CHECK_EQUAL(error, add.error);
    }
    CHECK_EQUAL(version, 1);
    CHECK(catalog.Get("sword"));
    CHECK_EQUAL(before.Products.size(), 3u);
    CHECK(catalog.RemoveProduct("pack") && !catalog.RemoveProduct("nobody's"));
    CHECK_EQUAL(version, 2);
    catalog.SortById(false);
    CHECK_EQUAL(Ids(catalog.Filter([](auto&) { return true; })), "Sword PACK heart ");
    CHECK_EQUAL(catalog.GetIndex("PACK"), 1);
}

TEST("every product has its texts and its price, upgrades get dearer, and exchanging currencies never makes a profit") {
    UseGameAssets();
    auto texts = Assets::Find<LocalizationDatabaseSO>("texts");
    float coinsForGem = 0, coinsOfGem = Infinity;
    for (ProductEntry* product : Assets::Find<GameContentCatalogSO>("GameContentCatalog")->Products()) {
        CHECK(product->IsSoft());
        CHECK(product->icon);
        CHECK(texts->Has(product->localizationKey));
        CHECK(texts->Has(product->descriptionKey));
        CHECK(product->SoftPrice() > 0);
        for (int level = 1; level < product->GetUpgradeCap(); level++) CHECK(product->GetCost(level + 1) > product->GetCost(level));
        const float amount = float(product->RewardAmount()), price = float(product->SoftPrice());
        if (product->GetEffectiveRewardKind() == RewardKind::Coins) coinsForGem = std::max(coinsForGem, amount / price);
        if (product->GetEffectiveRewardKind() == RewardKind::Gems) coinsOfGem = std::min(coinsOfGem, price / amount);
    }
    CHECK(coinsForGem > 0 && coinsForGem < coinsOfGem);
}

TEST("a product that gives nothing costs nothing, and an upgrade rises once for each purchase") {
    LogCatcher log("on purpose");
    UseGameAssets();
    for (const char* manager : {"PlayerManager", "UpgradeManager", "IAPManager", "GameManager"}) Instantiate(Assets::Find<Template>(manager));
    auto& player = *PlayerManager::Instance;
    auto& store = *IAPManager::Instance;
    player.Currency().SetCoins(10000);
    auto buy = [&](const std::string& id) {
        const ProductEntry* product = IAPManager::ProductCatalog()->Get(id);
        return player.Trade({product ? ProductInfoBuilder::Build(*product).price : 10}, [&] { return store.GrantRewardForProduct(id); });
    };
    CHECK(buy("UPGRADE-HEART") == TradeResult::Done);
    CHECK_EQUAL(UpgradeManager::Level("extra_lives"), 1);
    CHECK_EQUAL(player.Currency().Coins(), 8500);
    CHECK(buy("upgrade-heart") == TradeResult::Done);
    CHECK_EQUAL(UpgradeManager::Level("extra_lives"), 2);
    CHECK_EQUAL(player.Currency().Coins(), 1000);
    CHECK(buy("upgrade-heart") == TradeResult::TooExpensive);
    player.Currency().SetCoins(7500);
    CHECK(buy("upgrade-heart") == TradeResult::NothingGiven);
    CHECK_EQUAL(UpgradeManager::Level("extra_lives"), 2);
    CHECK_EQUAL(player.Currency().Coins(), 7500);
    CHECK(buy("no such thing") == TradeResult::NothingGiven && player.Currency().Coins() == 7500);

    store.productRewards["bridges"] = [] { throw std::runtime_error("fails on purpose"); };
    CHECK(buy("bridges") == TradeResult::NothingGiven && player.Currency().Coins() == 7500);
    CHECK_EQUAL(ProductInfoBuilder::CalculateDiscount(8, 5, true), 38);
    CHECK_EQUAL(ProductInfoBuilder::CalculateDiscount(8, 7, true), 12);
    CHECK_EQUAL(ProductInfoBuilder::CalculateDiscount(8, 7, false), 0);
}

TEST("a product whose reward is missing isn't offered") {
    LogCatcher log("'brigde'");
    UseGameAssets();
    Assets::LoadText(R"(
        gapped-shop { GameManager { contentCatalog: GameContentCatalogSO { productCatalog: ProductCatalogSO { productAssets: [
            ProductEntrySO { id: lost  rewardConfig: PlacementRewardConfigSO { placeableItem: brigde } }  bridges-product
        ] } } } }
    )", "gapped.txt");
    Instantiate(Assets::Find<Template>("gapped-shop"));
    auto products = Instantiate(Assets::Find<Template>("Store"))->GetComponentInChildren<StoreProductManager>(true);
    products->PopulateItems();
    CHECK_EQUAL(products->ProductCount(), 1);
}

TEST("a store can do without a pane for details, and without selecting a product by itself") {
    UseGameAssets();
    Assets::LoadText(R"(
        bare-shop { GameManager { contentCatalog: GameContentCatalog }  Canvas  StoreScreen
            @shelves { AdvancedCarousel { settings: store-turns }  StoreProductManager { itemPanelPrefab: store-card  autoSelectFirstOnOpen: no } } }
    )", "bare.txt");
    GameObject* shop = Instantiate(Assets::Find<Template>("bare-shop"));
    auto products = shop->GetComponentInChildren<StoreProductManager>();
    shop->GetComponent<StoreScreen>()->OnShow();
    Frames(2);
    CHECK(products->ProductCount() > 0);
    CHECK_EQUAL(products->SelectedIndex(), -1);
    auto carousel = shop->GetComponentInChildren<AdvancedCarousel>();
    carousel->HandleTap(carousel->CardOf(0));
    CHECK_EQUAL(products->SelectedIndex(), 0);
}

TEST("the card of an upgrade says when it is on sale") {
    UseGameAssets();
    for (const char* manager : {"LocalizationManager", "PlayerManager", "UpgradeManager", "IAPManager", "GameManager"}) Instantiate(Assets::Find<Template>(manager));
    auto upgrade = std::make_shared<ProductEntry>(*IAPManager::ProductCatalog()->Get("upgrade-heart"));
    upgrade->sale = SaleWindow{.saleSoftPrice = upgrade->SoftPrice() / 2};
    auto card = Instantiate(Assets::Find<Template>("store-card"))->GetComponent<CurrencyBundlePanel>();
    card->Setup(upgrade);
    CHECK_EQUAL(card->gameObject->FindChild("discountBadgeText")->GetComponent<Text>()->Shown(), "-50%");
}

TEST("a product is paid with the currency in which it is priced") {
    UseGameAssets();
    for (const char* manager : {"LocalizationManager", "PlayerManager", "UpgradeManager", "IAPManager", "GameManager", "UIManager"}) Instantiate(Assets::Find<Template>(manager));
    auto& wallet = PlayerManager::Instance->Currency();
    for (const char* id : {"coin", "gem", "fragment"}) wallet.SetCurrency(id, 10);
    StaticPricingSO four;
    four.basePrice = 4;
    four.currency = Assets::Find<CurrencyTypeSO>("fragment-currency");
    ProductEntry bridges = *IAPManager::ProductCatalog()->Get("bridges");
    bridges.pricingProfile = &four;
    (new GameObject("sales"))->AddComponent<StorePurchaseService>()->Purchase(&bridges);
    Wait(1);
    FindObject("confirmButton")->GetComponent<Button>()->Click();
    CHECK_EQUAL(wallet.GetCurrency("fragment"), 6);
    CHECK_EQUAL(wallet.Coins(), 10);
}

TEST("the question before a purchase says how many one gets") {
    UseGameAssets();
    for (const char* manager : {"LocalizationManager", "PlayerManager", "UpgradeManager", "IAPManager", "GameManager", "UIManager"}) Instantiate(Assets::Find<Template>(manager));
    PlayerManager::Instance->Currency().SetCoins(100000);
    PlayerManager::Instance->Currency().SetGems(1000);
    auto* sales = (new GameObject("sales"))->AddComponent<StorePurchaseService>();
    int packs = 0;
    for (auto& product : IAPManager::ProductCatalog()->Products()) {
        if (product->IsUpgrade()) continue;
        sales->Purchase(product.get());
        Frames(1);
        const std::string question = FindObject("messageText")->GetComponent<Text>()->Shown(), amount = "+" + std::to_string(product->EnumerateRewards().front().amount);
        if (question.find(amount) == question.npos) FAIL(product->id + ": '" + amount + "' is missing in '" + question + "'");
        UIManager::Instance->HideAll();
        Wait(1);
        packs++;
    }
    CHECK(packs > 0);
}
