// A fake ad company: tests decide when and what it answers.
#pragma once
#include "engine/scene/assets.h"
#include "game/ads/AdErrorTracker.h"
#include "game/ads/AdsManager.h"
#include "game/ads/IAdsService.h"

struct FakeAds final : IAdsService {
    struct Ad final : IAd {
        Answer<AdClosed> closed;
        bool expired = false;
        bool CanShow() const override { return !expired; }
        Answer<AdClosed> Show() override { return closed; }
    };
    std::vector<Answer<AdLoad>> asked;
    AdRequest request;                                    // the last one
    std::vector<std::string> testDevices;
    std::shared_ptr<Ad> ad;                               // the last one that was served

    void UseTestDevices(const std::vector<std::string>& ids) override { testDevices = ids; }
    Answer<AdLoad> Load(const AdRequest& wanted) override {
        request = wanted;
        return asked.emplace_back();
    }
    void Serve() { ad = std::make_shared<Ad>(); asked.back().Give({ad, ""}); }
    void Fail() { asked.back().Give({nullptr, "No fill"}); }
};

struct WithAds {
    std::shared_ptr<FakeAds> company = std::make_shared<FakeAds>();
    AdsManager& ads;
    WithAds() : ads(Make()) {
        AdErrorTracker::ResetMetrics();                   // the test before this one may have let ads fail
        ads.InitializeAds(company);
    }
private:
    static AdsManager& Make() {                           // `bonus` pays coins, `gift` gems, and `revive` nothing
        static constexpr auto text = "test-ads { AdsManager { adRewardConfig: AdRewardConfigSO { placements: ["
            "{ placement: AdPlacementIdSO { placementId: bonus }  preloadOnStartup: no  maxAdsPerDay: 2"
            "  rewardConfigs: [CurrencyRewardConfigSO { currencyAsset: CoinTypeSO { id: coin }  amount: 50 }] }"
            "{ placement: AdPlacementIdSO { placementId: gift }  preloadOnStartup: no"
            "  rewardConfigs: [CurrencyRewardConfigSO { currencyAsset: GemTypeSO { id: gem }  amount: 2 }] }"
            "{ placement: AdPlacementIdSO { placementId: revive }  preloadOnStartup: no }] }"
            "  testDeviceIds: [my-phone]  adUnits: [{ placement: AdPlacementIdSO { placementId: bonus }  androidAdUnitId: a-1  iosAdUnitId: i-1 }"
            "{ placement: AdPlacementIdSO { placementId: revive }  androidAdUnitId: a-2 }] } }";
        if (!Assets::Find<Template>("test-ads")) Assets::LoadText(text, "test-ads.txt");
        return *Instantiate(Assets::Find<Template>("test-ads"))->GetComponent<AdsManager>();
    }
};
