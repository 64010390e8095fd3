#include "tests/game/analytics.h"
#include "engine/base/data.h"
#include "engine/base/time.h"
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/FirebaseAnalyticsProvider.h"
#include "game/analytics/LocalAnalyticsBackend.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <filesystem>
#include <unistd.h>

TEST("an event keeps its values in their order, and leaves out what has no name") {
    auto event = AnalyticsEvent("run_end").With("run_id", "r1").With("score", 1).With("", 5).WithIf(false, "reason", "quit").With("won", true).With("score", 2);
    CHECK_EQUAL(event.ToString(), "run_end { run_id=r1, score=2, won=True }");
    CHECK_EQUAL(AnalyticsEvent("shop_open").ToString(), "shop_open");
}

TEST("a provider that fails is skipped, and the others still get all events") {
    LogCatcher log("on purpose");
    WithAnalytics counted;
    auto broken = std::make_shared<FakeProvider>(), late = std::make_shared<FakeProvider>(), off = std::make_shared<FakeProvider>();
    broken->failsToStart = true;
    off->enabled = false;
    counted.service.UnregisterProvider(counted.provider);
    for (auto& provider : {broken, late, off, counted.provider, counted.provider}) counted.service.RegisterProvider(provider);
    AnalyticsManager::LogShopOpen();
    late->fails = true;
    AnalyticsManager::LogLevelStart("one", 0);
    late->fails = false;
    AnalyticsManager::LogLevelStart("two");
    counted.service.SetUserProperty("coins", "5");

    CHECK_EQUAL(counted.All(), "shop_open\nlevel_start { level_name=one, level_index=0 }\nlevel_start { level_name=two }\n");
    CHECK_EQUAL(counted.provider->calls, "start start coins=5 ");
    CHECK_EQUAL(late->events.size(), 1u);
    CHECK(broken->events.empty() && off->events.empty());
    CHECK_EQUAL(off->calls, "start ");
}

TEST("a session ends once, when the game first goes to the background, and providers are flushed each time") {
    Time::realtime = std::ceil(Time::realtime);           // so that the duration comes out even, whatever other tests did to the clock
    WithAnalytics counted;
    Time::realtime += 90;
    for (bool aside : {true, false, true}) World::ApplicationPause(aside);
    AnalyticsManager::LogShopOpen();
    World::ApplicationQuit();
    CHECK_EQUAL(counted.All(), "session_end { session_id=" + counted.service.SessionId() + ", duration=90 }\nshop_open\n");
    CHECK_EQUAL(counted.provider->calls, "start flush flush flush ");
}

// ---- a company ----

namespace {
struct WithCompany {
    const std::string file = DataFolder() + "/" + LocalAnalyticsBackend::FileName;
    std::unique_ptr<FirebaseAnalyticsProvider> provider = std::make_unique<FirebaseAnalyticsProvider>();
    WithCompany() {
        Forget();
        provider->Initialize();
    }
    ~WithCompany() {
        LocalAnalyticsBackend::mood = ServiceMood::Answers;
        LocalAnalyticsBackend::delay = 0;
        provider->Flush();
        Forget();
    }
    void Forget() const { for (auto& name : {file, file + ".previous"}) std::filesystem::remove(name); }
    std::string Written() const { return ReadWholeFile(file).value_or(""); }
    double FlushFor() const {                             // ms
        Stopwatch watch;
        provider->Flush();
        return watch.Restart();
    }
};
}

NATIVE_TEST("a developer finds each event in a file, at once and with its time; the file stays small") {
    WithCompany company;
    const double now = std::exchange(Time::utc, 1767268800);
    company.provider->LogEvent(AnalyticsEvent("purchase").With("item", "egg").With("real", true).With("part", 1.5));
    Time::utc = now;
    for (int i = 0; i < 500 && company.Written().empty(); i++) usleep(10000);   // without a flush, as before a crash
    CHECK_EQUAL(company.Written(), "2026-01-01 12:00:00  purchase { item=egg, real=1, part=1.5 }\n");

    for (int i = 0; i < 4; i++) {
        company.provider->LogEvent(AnalyticsEvent("long").With("text", std::string(LocalAnalyticsBackend::MostBytes / 2, 'x')));
        company.provider->Flush();
    }
    CHECK(company.Written().size() <= LocalAnalyticsBackend::MostBytes && !company.Written().empty());
    CHECK(std::filesystem::exists(company.file + ".previous"));
}

NATIVE_TEST("a service that hangs never delays the game for long, and one that fails gets no more events") {
    WithCompany company;
    company.provider->Flush();
    LocalAnalyticsBackend::mood = ServiceMood::Silent;
    for (size_t i = 0; i < 2 * FirebaseAnalyticsProvider::MostWaiting; i++) company.provider->LogEvent(AnalyticsEvent("e"));
    CHECK(company.FlushFor() >= 1000 * FirebaseAnalyticsProvider::LongestFlush);   // and ends
    LocalAnalyticsBackend::mood = ServiceMood::Answers;
    for (int i = 0; i < 20; i++) company.provider->Flush();
    CHECK_EQUAL(size_t(std::ranges::count(company.Written(), '\n')), FirebaseAnalyticsProvider::MostWaiting);

    LocalAnalyticsBackend::mood = ServiceMood::Fails;
    company.provider->LogEvent(AnalyticsEvent("lost"));
    company.provider->Flush();
    CHECK(!company.provider->IsEnabled());

    LocalAnalyticsBackend::mood = ServiceMood::Silent;    // the game ends all the same
    company.provider = std::make_unique<FirebaseAnalyticsProvider>();
    company.provider->Initialize();
    company.provider = std::make_unique<FirebaseAnalyticsProvider>();
}
