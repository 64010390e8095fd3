#include "game/analytics/FirebaseAnalyticsProvider.h"
#include "engine/base/time.h"
#include "game/analytics/LocalAnalyticsBackend.h"
#include "game/core/Logger.h"
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

std::function<std::shared_ptr<IAnalyticsBackend>()> FirebaseAnalyticsProvider::CreateBackend = [] { return std::make_shared<LocalAnalyticsBackend>(); };

struct FirebaseAnalyticsProvider::Queue {
    struct Call {
        std::string purpose;                              // for the log, if it fails
        std::function<void(IAnalyticsBackend&)> make;
    };
    std::shared_ptr<IAnalyticsBackend> backend;
    std::mutex lock;                                      // guards `calls` and `closed`
    std::condition_variable changed;
    std::deque<Call> calls;                               // the first one is under way
    bool closed = false;
    std::atomic<bool> failed = false;

    void Add(std::string purpose, std::function<void(IAnalyticsBackend&)> make) {
        std::lock_guard hold(lock);
        if (failed || calls.size() >= MostWaiting) return;
        calls.push_back({std::move(purpose), std::move(make)});
        changed.notify_all();
    }

    void Work() {
        std::unique_lock hold(lock);
        while (!failed) {
            changed.wait(hold, [&] { return closed || !calls.empty(); });
            if (calls.empty()) return;
            const Call& call = calls.front();             // stays valid while others are added
            hold.unlock();
            Make(call);
            hold.lock();
            calls.pop_front();
            changed.notify_all();
        }
    }

    void Make(const Call& call) {
        try { call.make(*backend); }
        catch (const std::exception& fault) {
            Logger::LogWarning("[Analytics:Firebase] Failed to " + call.purpose + ": " + fault.what());
            failed = true;
        }
    }
};

void FirebaseAnalyticsProvider::Initialize() {
    auto backend = CreateBackend();
    if (!backend) return Logger::LogWarning("[Analytics:Firebase] Firebase not initialized");
    _queue = std::make_shared<Queue>();
    _queue->backend = std::move(backend);
    std::thread([queue = _queue] { queue->Work(); }).detach();
    _queue->Add("initialize", [](IAnalyticsBackend& backend) { backend.SetCollectionEnabled(true); });
    Logger::LogInfo("[Analytics:Firebase] Initialized successfully");
}

FirebaseAnalyticsProvider::~FirebaseAnalyticsProvider() {
    if (!_queue) return;
    std::lock_guard hold(_queue->lock);
    _queue->closed = true;                                // calls in the queue are still made
    _queue->changed.notify_all();
}

bool FirebaseAnalyticsProvider::IsEnabled() const { return _queue && !_queue->failed; }

void FirebaseAnalyticsProvider::LogEvent(const AnalyticsEvent& event) {
    if (!IsEnabled()) return;
    AnalyticsEvent plain = event;
    for (auto& parameter : plain.Parameters)
        if (auto* yes = std::get_if<bool>(&parameter.value)) parameter.value = int64_t(*yes);
    _queue->Add("log " + event.EventName, [plain, when = Time::UtcDate()](IAnalyticsBackend& backend) { backend.LogEvent(plain, when); });
}

void FirebaseAnalyticsProvider::SetUserProperty(const std::string& name, const std::string& value) {
    if (IsEnabled()) _queue->Add("set " + name, [=](IAnalyticsBackend& backend) { backend.SetUserProperty(name, value); });
}
void FirebaseAnalyticsProvider::SetUserId(const std::string& userId) {
    if (IsEnabled()) _queue->Add("set the user", [=](IAnalyticsBackend& backend) { backend.SetUserId(userId); });
}

void FirebaseAnalyticsProvider::Flush() {
    if (!IsEnabled()) return;
    std::unique_lock hold(_queue->lock);
    _queue->changed.wait_for(hold, std::chrono::duration<float>(LongestFlush), [&] { return _queue->failed || _queue->calls.empty(); });
}
