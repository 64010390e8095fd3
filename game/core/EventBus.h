// The process-wide event channel: publishers and subscribers don't know each other.
//
//     EventBus::Instance().Subscribe(_heard, this, &SoundManager::OnMusicVolume);      void OnMusicVolume(const MusicVolumeChangedEvent&);
//     EventBus::Instance().Publish(MusicVolumeChangedEvent{0.5f});
//
// `_heard` is a member of type Subscriptions; `_heard.Clear()` ends it.
// An event type is a plain struct. One that derives from a family (`struct IPlayerEvent { using Family = IPlayerEvent; };`)
// also reaches those who subscribed to the family.
#pragma once
#include "engine/base/event.h"
#include "engine/base/text.h"
#include <future>
#include <mutex>
#include <utility>

// Ends its subscription when it is disposed of or destroyed.
class SubscriptionToken {
public:
    SubscriptionToken() = default;
    explicit SubscriptionToken(std::function<void()> end) : _end(std::move(end)) {}
    SubscriptionToken(SubscriptionToken&& o) noexcept : _end(std::exchange(o._end, nullptr)) {}
    SubscriptionToken& operator=(SubscriptionToken&& o) noexcept { std::swap(_end, o._end); return *this; }
    ~SubscriptionToken() { Dispose(); }
    void Dispose() { if (auto end = std::exchange(_end, nullptr)) end(); }
    explicit operator bool() const { return bool(_end); }
private:
    std::function<void()> _end;
};

class EventBus {
public:
    static EventBus& Instance();

    // Subscribing the same method of the same object again has no effect.
    template <class T, class O, class C> void Subscribe(O* target, void (C::*method)(const T&)) { Add<T>({target, method}); }
    template <class T, class O, class C> void Subscribe(Subscriptions& heard, O* target, void (C::*method)(const T&)) { Add<T>(heard.Own(target, method)); }
    template <class T, class O, class C> void Unsubscribe(O* target, void (C::*method)(const T&)) { Remove<T>({target, method}); }
    template <class T, class O, class C> [[nodiscard]] SubscriptionToken SubscribeWithToken(O* target, void (C::*method)(const T&));
    template <class T> [[nodiscard]] SubscriptionToken SubscribeWithToken(std::function<void(const T&)> handler);
    template <class T> [[nodiscard]] SubscriptionToken SubscribeEngineEvent(Event<const T&>& event);   // the event must outlive the token

    // Calls the current subscribers in the order in which they subscribed. If one throws, that is logged, and the next is still called.
    template <class T> void Publish(const T& event);
    // Runs each handler on a thread of its own: it must be thread-safe, and its object must outlive the call.
    template <class T> void PublishAsync(const T& event);

    template <class T> int GetPublishCount() { std::lock_guard lock(_lock); return of<T>.published; }
    template <class T> int GetSubscriberCount() { std::lock_guard lock(_lock); return of<T>.handlers.Count(); }
    void Clear();

private:
    struct Channel {                                      // one per event type
        Channel() : next(first) { first = this; }
        virtual void Clear() = 0;
        Channel* next;
        int published = 0;
    };
    template <class T> struct ChannelOf final : Channel {
        Event<const T&> handlers;
        void Clear() override { handlers.Clear(); published = 0; }
    };
    static inline constinit Channel* first = nullptr;
    template <class T> static inline ChannelOf<T> of;

    template <class T> void Add(const Handler<const T&>& handler);
    template <class T> void Remove(const Handler<const T&>& handler);
    template <class T, class Do> void Deliver(const std::string& type, Do call);
    template <class T, class Do> void DeliverToAll(Do call);
    static void Said(const char* what, const std::string& type);
    static void Failed(const std::string& type, const char* why);
    void Keep(std::future<void> task);

    std::mutex _lock;                                     // guards the channels; never held while a handler runs
    std::vector<std::future<void>> _tasks;
};

template <class T> void EventBus::Add(const Handler<const T&>& handler) {
    {
        std::lock_guard lock(_lock);
        if (of<T>.handlers.Has(handler)) return;
        of<T>.handlers.Add(handler);
    }
    Said("Subscribed handler (token) to ", TypeName<T>());
}

template <class T> void EventBus::Remove(const Handler<const T&>& handler) {
    {
        std::lock_guard lock(_lock);
        if (!of<T>.handlers.Has(handler)) return;
        of<T>.handlers.Remove(handler);
    }
    Said("Unsubscribed handler from ", TypeName<T>());
}

template <class T, class O, class C> SubscriptionToken EventBus::SubscribeWithToken(O* target, void (C::*method)(const T&)) {
    Handler<const T&> handler(target, method);
    Add<T>(handler);
    return SubscriptionToken([this, handler] { Remove<T>(handler); });
}

template <class T> SubscriptionToken EventBus::SubscribeWithToken(std::function<void(const T&)> handler) {
    if (!handler) throw std::invalid_argument("handler");
    auto held = std::make_shared<std::function<void(const T&)>>(std::move(handler));
    Add<T>(Handler<const T&>(held));
    return SubscriptionToken([held]() mutable { held.reset(); });   // the channel drops handlers whose owner is gone
}

template <class T> SubscriptionToken EventBus::SubscribeEngineEvent(Event<const T&>& event) {
    return SubscribeWithToken<T>([&event](const T& e) { event.Raise(e); });
}

template <class T, class Do> void EventBus::Deliver(const std::string& type, Do call) {
    std::unique_lock lock(_lock);
    auto handlers = of<T>.handlers.Snapshot();
    lock.unlock();
    if (!handlers) return;
    for (auto& h : *handlers) {
        try { call(h); }
        catch (const std::exception& e) { Failed(type, e.what()); }
        catch (...) { Failed(type, "an unknown failure"); }
    }
}

template <class T, class Do> void EventBus::DeliverToAll(Do call) {
    { std::lock_guard lock(_lock); of<T>.published++; }
    Deliver<T>(TypeName<T>(), call);
    if constexpr (requires { typename T::Family; }) {     // a family also has this member, which names itself
        if constexpr (!std::is_same_v<typename T::Family, T>) Deliver<typename T::Family>(TypeName<T>(), call);
    }
}

template <class T> void EventBus::Publish(const T& event) {
    DeliverToAll<T>([&](auto& handler) { handler(event); });
}

template <class T> void EventBus::PublishAsync(const T& event) {
    auto copy = std::make_shared<const T>(event);
    DeliverToAll<T>([&](auto& handler) {
        if (handler.Alive()) Keep(std::async(std::launch::async, [handler, copy] { handler.Call(*copy); }));
    });
}
