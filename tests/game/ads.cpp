#include "tests/game/ads.h"
#include "tests/game/analytics.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/platform/device.h"
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "engine/ui/controls.h"
#include "game/ads/AdErrorTracker.h"
#include "game/ads/AdFallbackRewards.h"
#include "game/ads/AdSupply.h"
#include "game/ads/AdUIHelper.h"
#include "game/ads/ConsentManager.h"
#include "game/ads/DailyClaims.h"
#include "game/ads/NetworkChecker.h"
#include "game/ads/RewardedAdButton.h"
#include "game/core/Logger.h"
#include "game/economy/CurrencyManager.h"
#include "game/profile/PlayerManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <climits>
#include <cstring>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

namespace {
constexpr double Noon = 1767268800;                       // 1 January 2026, 12:00 UTC
struct Company : WithAds {
    double started = Time::utc;
    Company() { ads.ResetAllAdLimits(); }
    ~Company() {
        Time::timeScale = 1;
        Time::utc = started;
        World::Clear();
    }
    void Watch(bool toTheEnd = true) {
        ads.LoadRewarded("bonus");
        Wait(Frame);
        company->Serve();
        Wait(2 * Frame);
        ads.ShowRewarded("bonus");                        // no handler for the answer, as if the screen were closed
        company->ad->closed.Give({.earned = toTheEnd});
        Wait(2 * Frame);
    }
};
}

TEST("an ad that doesn't come is tried again after 2, 4 and 8 seconds, also while the game is paused") {
    Company c;
    Time::timeScale = 0;
    c.ads.LoadRewarded("revive");
    for (size_t tries : {1, 2, 3}) {
        CHECK_EQUAL(c.company->asked.size(), tries);
        c.company->Fail();
        Wait((1 << tries) - 0.1);
        CHECK_EQUAL(c.company->asked.size(), tries);
        Wait(0.2);
    }
    CHECK_EQUAL(c.company->asked.size(), 4u);
    Wait(20);                                             // no answer counts as a failure too; this was the last try
    CHECK_EQUAL(c.company->asked.size(), 4u);
    CHECK_EQUAL(AdErrorTracker::GetMetrics("revive")->LoadFailures, 4);
    CHECK_EQUAL(int(AdErrorTracker::GetMetrics("revive")->LastErrorCategory), int(AdErrorCategory::Timeout));

    c.ads.LoadRewarded("revive");                         // a new request starts a new try
    c.company->Serve();
    Wait(2 * Frame);
    CHECK(c.ads.IsRewardedReady("revive"));
    c.ads.LoadRewarded("revive");
    CHECK(!c.ads.IsRewardedReady("revive"));
}

TEST("a phone without a network loads its ads once there is one again") {
    Company c;
    Device::CurrentNetwork = [] { return Network::None; };
    c.ads.LoadRewarded("revive");
    c.ads.LoadRewarded("revive");
    Wait(12);
    CHECK(c.company->asked.empty());
    CHECK(AdUIHelper::GetStatus("revive") == AdStatus::NoNetwork);
    Device::CurrentNetwork = [] { return Network::Mobile; };
    Wait(5);
    CHECK_EQUAL(c.company->asked.size(), 1u);
    CHECK(AdUIHelper::GetStatus("revive") == AdStatus::Loading);
    Device::CurrentNetwork = [] { return Network::Local; };
}

TEST("an ad that was loading when its manager was switched off can be loaded again") {
    Company c;
    c.ads.LoadRewarded("revive");
    c.ads.gameObject->SetActive(false);
    c.ads.gameObject->SetActive(true);
    CHECK(!c.ads.IsFetching("revive"));
    c.ads.LoadRewarded("revive");
    CHECK_EQUAL(c.company->asked.size(), 2u);
}

TEST("a watched ad pays once, within the limits of its day") {
    Company c;
    auto* profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
    Time::utc = Noon;
    struct { double later; bool toTheEnd; int paid, left, cooldown; const char* text; } steps[] = {
        {0, false, 0, 2, 0, ""},
        {0, true, 1, 1, 300, "5:00"},
        {240, true, 1, 1, 60, "1:00"},                    // too early: earned, but it pays nothing
        {59.5, true, 1, 1, 1, "0:01"},
        {1, true, 2, 0, 300, "5:00"},
        {3600, true, 2, 0, 0, ""},
        {11 * 3600, true, 3, 1, 300, "5:00"},             // after midnight
        {-3600, true, 4, 1, 300, "5:00"},                 // the player has set his clock back to yesterday
    };
    for (auto& s : steps) {
        Time::utc = std::round(Time::utc * 2) / 2 + s.later;
        c.Watch(s.toTheEnd);
        CHECK_EQUAL(profile->Currency().Coins(), s.paid * 50);
        CHECK_EQUAL(c.ads.GetRemainingAdsToday("bonus"), s.left);
        CHECK_EQUAL(c.ads.GetCooldownRemainingSeconds("bonus"), s.cooldown);
        CHECK_EQUAL(AdUIHelper::GetCooldownText("bonus"), s.text);
    }
    for (auto [count, left] : {std::pair(INT_MIN, 2), {INT_MAX, 0}}) {
        Preferences::SetInt("ads.bonus.dailyCount", count);
        CHECK_EQUAL(c.ads.GetRemainingAdsToday("bonus"), left);
    }
}

TEST("every ad that is shown ends with a result, and one that pays nothing isn't counted") {
    Company c;
    std::string ends;
    auto hear = [&](const AdResult& r) { ends += r.earned ? "earned " : r.failed ? "failed " : "closed "; };
    auto show = [&] { c.ads.ShowRewarded("revive").Then(&c.ads, hear); };
    c.ads.ShowRewarded().Then(&c.ads, hear);              // of any placement, but none has one
    CHECK(c.company->asked.empty());
    show();                                               // no ad is loaded yet: it is requested now
    c.company->Serve();
    Wait(3 * Frame);
    for (AdClosed how : {AdClosed{true, ""}, AdClosed{false, ""}, AdClosed{false, "expired"}}) {
        show();
        show();                                           // one is on the screen already
        CHECK(!c.ads.IsRewardedReady("revive"));
        c.company->ad->closed.Give(how);
        Wait(3 * Frame);
        c.company->Serve();                               // the next one
        Wait(2 * Frame);
    }
    show();
    Wait(61);                                             // the company never answers
    c.ads.ShowInterstitial().Then(&c.ads, hear);          // none is loaded
    Wait(3 * Frame);
    CHECK_EQUAL(ends, "failed failed failed earned failed closed failed failed failed failed ");
    CHECK_EQUAL(c.ads.GetDailyCount("revive"), 0);
}

TEST("an ad's revenue is reported, also when it was closed early, and the reward that the company has for it") {
    Company c;
    std::string told;
    auto paid = AdSupply::OnAdPaid.Listen([&](const std::string& placement, AdType, double revenue, const std::string& currency) {
        told += Format("{0}: {1} {2} ", placement, revenue, currency);
    });
    auto earned = AdSupply::OnRewardEarned.Listen([&](const std::string&, const std::string& type, double amount) { told += Format("({0} {1}) ", amount, type); });
    for (AdClosed how : {AdClosed{.earned = true, .revenue = 0.25, .currency = "EUR", .rewardType = "lives", .rewardAmount = 1.5}, AdClosed{.revenue = 0.5, .currency = "PLN"}, AdClosed{.earned = true}}) {
        c.ads.LoadRewarded("revive");
        Wait(Frame);
        c.company->Serve();
        Wait(2 * Frame);
        c.ads.ShowRewarded("revive");
        c.company->ad->closed.Give(how);
        Wait(2 * Frame);
    }
    CHECK_EQUAL(told, "revive: 0.25 EUR (1.5 lives) revive: 0.5 PLN (0 ) ");
}

TEST("analytics get an event for every ad") {
    Company c;
    WithAnalytics counted;
    c.ads.LoadRewarded("bonus");
    c.company->Fail();
    Wait(3 * Frame);
    c.Watch();
    c.ads.LoadInterstitial();
    c.company->Serve();
    Wait(3 * Frame);
    c.ads.ShowInterstitial();
    c.company->ad->closed.Give({.earned = true});         // watched to its end, which earns nothing
    Wait(3 * Frame);
    CHECK_EQUAL(counted.All(), "ad_failed { ad_placement=bonus, ad_type=Rewarded, error_message=No fill }\n"
        "ad_completed { ad_placement=bonus, ad_type=rewarded }\n"
        "ad_reward_granted { ad_placement=bonus, ad_type=rewarded, item_id=coins=50,gems=0,upgrades=0 }\n"
        "currency_earned { currency_type=coin, amount=50, source=ad_reward }\n"
        "ad_interstitial_shown { ad_placement=interstitial_game_over, ad_type=interstitial }\n");
}

TEST("errors are put into categories by known words in their message, in a fixed order") {
    struct { const char* message; AdErrorCategory category; } cases[] = {
        {"", AdErrorCategory::Unknown}, {"NO FILL", AdErrorCategory::NoFill}, {"Network request timed out", AdErrorCategory::NoNetwork},
        {"empty network answer", AdErrorCategory::NoFill}, {"Timeout", AdErrorCategory::Timeout}, {"error 503", AdErrorCategory::ServerError},
        {"reinitialise", AdErrorCategory::AppNotInitialized}, {"internal fault", AdErrorCategory::InternalError}, {"17", AdErrorCategory::Unknown}};
    for (auto& c : cases) CHECK_EQUAL(EnumName(AdErrorTracker::CategorizeError(c.message)), EnumName(c.category));
}

TEST("a placement that keeps failing isn't tried for five minutes") {
    Company c;
    for (int i = 0; i < 5; i++) {
        AdErrorTracker::RecordLoadAttempt("revive");
        AdErrorTracker::RecordLoadFailure("revive", "no fill");
    }
    c.ads.LoadRewarded("revive");
    CHECK(c.company->asked.empty());
    Time::utc += 300;
    c.ads.LoadRewarded("revive");
    CHECK_EQUAL(c.company->asked.size(), 1u);
    CHECK_EQUAL(AdErrorTracker::GetDebugSummary(), "=== Ad Metrics Summary ===\n[revive]\n  Load: 0/6 (0.0%)\n  Show: 0/0\n  Rewards: 0\n  LastError: [NoFill] no fill\n");
}

TEST("an ad that loads by itself is tried again after its fifth failure if the player has asked for it meanwhile") {
    for (bool asks : {false, true}) {
        Company c;
        for (int i = 0; i < 4; i++) AdErrorTracker::RecordLoadFailure("revive", "no fill");
        c.ads.LoadRewarded("revive");
        if (asks) c.ads.LoadRewardedNow("revive");
        c.company->Fail();
        Wait(2.1);
        CHECK_EQUAL(c.company->asked.size(), asks ? 2u : 1u);
    }
}

TEST("a screen that offers an ad keeps the one that is loaded, unless it has expired") {
    Company c;
    c.ads.PrepareRewarded("revive");
    c.company->Serve();
    Wait(2 * Frame);
    c.ads.PrepareRewarded("revive");
    CHECK(c.ads.IsRewardedReady("revive") && c.company->asked.size() == 1);
    c.company->ad->expired = true;
    c.ads.PrepareRewarded("revive");
    CHECK_EQUAL(c.company->asked.size(), 2u);
}

TEST("without an ad there is half the reward, three times a day") {
    Company c;
    DailyClaims("ads.fallback.count", "ads.fallback.day", "ads.fallback.lastTime").Forget();
    std::string got;
    auto offer = [&](int reward) {
        AdFallbackRewards::ShowAdWithFallback("bonus", reward, [&](int amount) { got += std::to_string(amount) + " "; }, [&] { got += "none "; });
    };
    Time::utc = Noon;
    struct { double later; int reward; const char* got; } steps[] = {
        {0, 25, "12 "}, {299, 25, "none "}, {1, 3, "2 "}, {300, 1, "none "}, {300, 25, "none "}, {12 * 3600, 100, "50 "},
        {-30 * 60, 100, "50 "}};                          // clock set back: claims in the future don't count
    for (auto& s : steps) {
        Time::utc += s.later;
        got.clear();
        offer(s.reward);
        CHECK_EQUAL(got, s.got);
    }
    c.ads.LoadRewarded("bonus");
    c.company->Serve();
    Wait(2 * Frame);
    got.clear();
    offer(25);
    c.company->ad->closed.Give({.earned = true});
    Wait(3 * Frame);
    CHECK_EQUAL(got, "25 ");
}

TEST("an ad button's reward is paid once, also when its screen is closed") {
    DailyClaims fallbacks("ads.fallback.count", "ads.fallback.day", "ads.fallback.lastTime");
    struct { const char* fields; AdClosed how; bool gone; int paid; const char* told; } cases[] = {
        {"rewardAmount: 0", {.earned = true}, false, 50, "+50 "},
        {"rewardAmount: 30", {.earned = true}, false, 30, "+30 "},
        {"rewardAmount: 30", {.earned = true}, true, 30, ""},
        {"rewardAmount: 30", {.error = "broken"}, false, 15, "+15 "},
        {"rewardAmount: 30", {.error = "broken"}, true, 15, ""},
        {"rewardAmount: 30  useFallbackRewards: no", {.earned = true}, false, 30, "+30 "},
        {"rewardAmount: 30  useFallbackRewards: no", {.earned = false}, false, 0, "closed "},
        {"rewardAmount: 30  useFallbackRewards: no", {.error = "broken"}, false, 0, "failed "}};
    for (auto& c : cases) {
        static int number = 0;
        const std::string name = "test-ad-button-" + std::to_string(number++);
        Assets::LoadText(name + " { Button {}  RewardedAdButton { placement: AdPlacementIdSO { placementId: bonus }  " + c.fields + " } }", name);
        Company company;
        fallbacks.Forget();
        auto* profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
        GameObject* object = Instantiate(Assets::Find<Template>(name));
        auto& button = *object->GetComponent<Button>();
        auto& offer = *object->GetComponent<RewardedAdButton>();
        std::string told;
        auto granted = offer.OnRewardGranted.Listen([&](int coins) { told += "+" + std::to_string(coins) + " "; });
        auto failed = offer.OnAdFailed.Listen([&] { told += "failed "; });
        auto closed = offer.OnAdCancelled.Listen([&] { told += "closed "; });

        company.ads.LoadRewarded("bonus");
        Wait(2 * Frame);
        CHECK(!button.interactable);
        company.company->Serve();
        Wait(2 * Frame);
        CHECK(button.interactable);
        button.Click();
        button.Click();
        if (c.gone) Destroy(object);
        Wait(2 * Frame);
        company.company->ad->closed.Give(c.how);
        Wait(3 * Frame);
        CHECK_EQUAL(profile->Currency().Coins(), c.paid);
        CHECK_EQUAL(told, c.told);
    }
}

TEST("an ad that pays gems pays as many as its placement says, whatever its button has for coins") {
    for (const char* fields : {"rewardAmount: 0", "rewardAmount: 30", "rewardAmount: 30  useFallbackRewards: no"}) {
        const std::string name = "test-gift-button" + std::to_string(std::strlen(fields));
        Assets::LoadText(name + " { Button {}  RewardedAdButton { placement: AdPlacementIdSO { placementId: gift }  " + fields + " } }", name);
        Company c;
        auto* profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
        GameObject* object = Instantiate(Assets::Find<Template>(name));
        std::string told;
        auto granted = object->GetComponent<RewardedAdButton>()->OnRewardGranted.Listen([&](int coins) { told += "+" + std::to_string(coins) + " "; });
        auto failed = object->GetComponent<RewardedAdButton>()->OnAdFailed.Listen([&] { told += "failed "; });
        c.ads.LoadRewarded("gift");
        c.company->Serve();
        Wait(2 * Frame);
        object->GetComponent<Button>()->Click();
        c.company->ad->closed.Give({.earned = true});
        Wait(3 * Frame);
        CHECK_EQUAL(profile->Currency().Gems(), 2);
        CHECK_EQUAL(profile->Currency().Coins(), 0);
        CHECK_EQUAL(told, "+0 ");
    }
}

namespace {
struct FakeConsent final : IConsentService {
    Answer<std::string> updated, closed;
    std::string calls;
    bool form = false, answered = false;                  // whoever has answered gets ads, whatever the answer was
    Answer<std::string> Update(ConsentGeography) override { calls += "asked "; return updated; }
    Answer<std::string> ShowFormIfRequired() override { return closed; }
    ConsentStatus Status() const override { return ConsentStatus::Required; }
    bool CanRequestAds() const override { return answered; }
    bool IsFormAvailable() const override { return form; }
    bool IsPrivacyOptionsRequired() const override { return false; }
    void Reset() override { calls += "reset "; }
};
}

TEST("a consent that is forgotten at the start is forgotten before it is asked for") {
    UseGameAssets();
    Assets::LoadText("forgetful { active: no  ConsentManager { resetOnStart: yes } }", "forgetful.txt");
    auto* object = Instantiate(Assets::Find<Template>("forgetful"));
    auto& consent = *object->GetComponent<ConsentManager>();
    auto* service = new FakeConsent;
    consent.Use(std::unique_ptr<IConsentService>(service));
    object->SetActive(true);
    consent.RequestConsent();
    Wait(2 * Frame);
    CHECK_EQUAL(service->calls, Shipping ? "asked " : "reset asked ");   // players' builds never forget it
    World::Clear();
}

TEST("ads wait for the player's consent, but not for a service that fails or doesn't answer") {
    UseGameAssets();
    for (const char* how : {"asks", "fails", "silent"}) {
        auto& consent = *(new GameObject("consent"))->AddComponent<ConsentManager>();
        auto* service = new FakeConsent;
        consent.Use(std::unique_ptr<IConsentService>(service));
        int completed = 0;
        std::string error;
        auto heard = consent.OnConsentError.Listen([&](const std::string& e) { error = e; });
        auto token = consent.OnConsentComplete.Listen([&] { completed++; });
        WithAds with;
        auto started = [&] { with.ads.LoadRewarded("revive"); return !with.company->asked.empty(); };
        Wait(5);
        CHECK(!started());
        if (*how == 'a') {
            service->form = true;
            service->updated.Give("");
            Wait(30);                                     // he reads it
            CHECK(!started());
            service->closed.Give("");
        }
        if (*how == 'f') service->updated.Give("no connection");
        if (*how == 's') Wait(5);
        Wait(3 * Frame);
        CHECK(started());
        CHECK_EQUAL(completed, 1);
        CHECK_EQUAL(error, *how == 'a' ? "" : *how == 'f' ? "Consent update failed: no connection" : "Consent update failed: no answer");
        World::Clear();
    }
}

TEST("the company is asked for the ad unit that it has for a placement on this system; a missing one is reported") {
    struct { const char *system, *placement, *unit; } cases[] = {
        {"Android", "bonus", "a-1"}, {"iOS", "bonus", "i-1"}, {"Android", "revive", "a-2"}, {"iOS", "revive", ""}};
    const std::string usual = Device::system;
    for (auto& c : cases) {
        Company with;
        Device::system = c.system;
        LogCatcher log;
        Logger::CurrentLevel = Logger::LogLevel::Warning;
        with.ads.LoadRewarded(c.placement);
        Logger::CurrentLevel = Logger::LogLevel::Error;
        CHECK_EQUAL(with.company->request.adUnitId, c.unit);
        CHECK(with.company->testDevices == std::vector<std::string>{"my-phone"});
        CHECK_EQUAL(log.said.find("No ad unit configured for placement: revive") != log.said.npos, !*c.unit);
    }
    Device::system = usual;
}

TEST("only who has agreed to personalised ads gets them") {
    struct { bool answered; const char* purposes; bool personalised; } cases[] = {{false, "", false}, {true, "", true}, {true, "1100", true}, {true, "0100", false}};
    for (auto& c : cases) {
        auto& consent = *(new GameObject("consent"))->AddComponent<ConsentManager>();
        auto* service = new FakeConsent;
        service->answered = c.answered;
        consent.Use(std::unique_ptr<IConsentService>(service));
        Preferences::SetString("IABTCF_PurposeConsents", c.purposes);
        WithAds with;
        service->updated.Give("");
        Wait(3 * Frame);
        with.ads.LoadRewarded("revive");
        CHECK_EQUAL(with.company->request.personalised, c.personalised);
        World::Clear();
    }
    Preferences::Delete("IABTCF_PurposeConsents");
}

NATIVE_TEST("the internet can be reached if a server answers within five seconds, and without an error") {
    WithAds with;
    const int server = socket(AF_INET, SOCK_STREAM, 0);
    listen(server, 1);                                    // at any free port
    const timeval patience{5, 0};
    setsockopt(server, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    sockaddr_in place;
    socklen_t size = sizeof place;
    getsockname(server, reinterpret_cast<sockaddr*>(&place), &size);
    const std::string address = "localhost:" + std::to_string(ntohs(place.sin_port));
    const char* usual = std::exchange(NetworkChecker::PING_URL, address.c_str());

    std::string reached;
    auto ask = [&] {
        reached = "";
        NetworkChecker::CheckConnectivity(&with.ads, [&](bool yes) { reached = yes ? "yes" : "no"; });
    };
    auto hear = [&](double frame) { for (; reached.empty(); usleep(1000)) RunFrame(frame); return reached; };
    struct { const char *answer, *reached; } cases[] = {{"HTTP/1.1 204 No Content\r\n\r\n", "yes"}, {"HTTP/1.1 404 Not Found\r\n\r\n", "no"}, {"220 Mail here", "no"}, {"", "no"}};
    for (auto& c : cases) {
        ask();
        const int client = accept(server, nullptr, nullptr);
        char asked[100] = "";
        CHECK(recv(client, asked, sizeof asked - 1, 0) > 0 && std::string(asked).starts_with("HEAD / HTTP/1.1\r\nHost: " + address + "\r\n"));
        send(client, c.answer, std::strlen(c.answer), 0);
        CHECK_EQUAL(hear(*c.answer ? 0.001 : 0.1), c.reached);
        CHECK(recv(client, asked, 1, 0) <= 0);            // it has hung up, also without an answer
        close(client);
    }
    close(server);
    for (const char* wrong : {address.c_str(), "/nowhere", ""}) {
        NetworkChecker::PING_URL = wrong;
        ask();
        CHECK_EQUAL(hear(0.001), "no");
    }
    NetworkChecker::PING_URL = usual;
    Device::CurrentNetwork = [] { return Network::None; };
    ask();
    CHECK_EQUAL(reached, "no");
    Device::CurrentNetwork = [] { return Network::Local; };
    with.ads.gameObject->SetActive(false);
    ask();
    CHECK_EQUAL(reached, "yes");                          // there is a network, and no server is asked
}
