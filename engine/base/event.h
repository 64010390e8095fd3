// An event with handlers that compare equal when they call the same method on the same object: a freshly built
// handler removes the old one. Handlers of destroyed objects are removed automatically; raising iterates over a snapshot.
//
//     Event<int> OnScoreChanged;
//     OnScoreChanged.Add(this, &Hud::ShowScore);       OnScoreChanged.Remove(this, &Hud::ShowScore);
//     _heard.Add(OnScoreChanged, this, &Hud::ShowScore);     _heard.Clear();       // removes all handlers of one owner
//     _token = OnScoreChanged.Listen([](int score) { ... });                       // lambdas only through a token
#pragma once
#include "engine/base/guard.h"
#include "engine/base/ref.h"
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

// Ends its subscription when it is destroyed or reset.
class EventToken {
public:
    EventToken() = default;
    explicit EventToken(std::shared_ptr<void> key) : _key(std::move(key)) {}
    void Reset() { _key.reset(); }
    explicit operator bool() const { return _key != nullptr; }
private:
    std::shared_ptr<void> _key;
};

template <class... Args> class Handler {
public:
    Handler() = default;
    template <class T, class C> requires std::is_base_of_v<C, T>
    Handler(T* target, void (C::*method)(Args...)) : _target(target), _term(_target), _isMethod(true) {
        using Method = void (C::*)(Args...);
        static_assert(sizeof(Method) <= sizeof _method);
        std::memcpy(_method, &method, sizeof method);
        _call = [](const Handler& h, Args... args) {
            Method m;
            std::memcpy(&m, h._method, sizeof m);
            (static_cast<C*>(h._object)->*m)(std::forward<Args>(args)...);
        };
        _object = static_cast<C*>(target);
    }
    explicit Handler(std::shared_ptr<std::function<void(Args...)>> function) : _function(function) {}

    bool Alive() const { return _isMethod ? _target && _term : !_function.expired(); }
    void operator()(Args... args) const { if (Alive()) Call(std::forward<Args>(args)...); }
    void Call(Args... args) const {                       // for callers that have just tested Alive
        if (_isMethod) _call(*this, std::forward<Args>(args)...);
        else if (auto f = _function.lock()) (*f)(std::forward<Args>(args)...);
    }
    explicit operator bool() const { return Alive(); }
    friend bool operator==(const Handler& a, const Handler& b) {
        if (!a._isMethod && !b._isMethod) return !a._function.owner_before(b._function) && !b._function.owner_before(a._function);
        return a._isMethod && b._isMethod && a._target.Id() == b._target.Id() && a._object == b._object
            && !std::memcmp(a._method, b._method, sizeof a._method);
    }
private:
    friend class Subscriptions;
    Ref<Thing> _target, _term;                            // the handler is called while both exist: see Subscriptions
    void* _object = nullptr;
    char _method[2 * sizeof(void*)] = {};
    void (*_call)(const Handler&, Args...) = nullptr;
    bool _isMethod = false;
    std::weak_ptr<std::function<void(Args...)>> _function;
};

template <class... Args> class Event {
public:
    template <class T, class C> void Add(T* target, void (C::*method)(Args...)) { Add(Handler<Args...>(target, method)); }
    template <class T, class C> void Remove(T* target, void (C::*method)(Args...)) { Remove(Handler<Args...>(target, method)); }

    void Add(Handler<Args...> handler) {                  // a handler that is added twice is called twice
        Own().push_back(std::move(handler));
    }
    void Remove(const Handler<Args...>& handler) {        // removes only the newest, if it was added several times
        if (!_handlers) return;
        auto& list = Own();
        for (size_t i = list.size(); i-- > 0;) if (list[i] == handler) { list.erase(list.begin() + long(i)); return; }
    }
    [[nodiscard]] EventToken Listen(std::function<void(Args...)> function) {
        auto shared = std::make_shared<std::function<void(Args...)>>(std::move(function));
        Add(Handler<Args...>(shared));
        return EventToken(shared);
    }
    void Clear() { _handlers.reset(); }
    int Count() const { int n = 0; if (_handlers) for (auto& h : *_handlers) n += h.Alive(); return n; }
    bool Empty() const { return Count() == 0; }
    bool Has(const Handler<Args...>& handler) const {
        if (_handlers) for (auto& h : *_handlers) if (h.Alive() && h == handler) return true;
        return false;
    }
    std::shared_ptr<const std::vector<Handler<Args...>>> Snapshot() const { return _handlers; }   // later changes don't affect the result, which may be nullptr

    // Calls the handlers that are in the list now. An exception is reported, and the next one is still called.
    void Raise(Args... args) const {
        if (!_handlers) return;
        auto snapshot = Snapshot();
        for (auto& h : *snapshot) if (h.Alive()) Guard(typeid(*this).name(), [&] { h(args...); });
    }
    void operator()(Args... args) const { Raise(args...); }
private:
    std::vector<Handler<Args...>>& Own() {                // copies the list first if a Raise is iterating over it
        if (!_handlers) _handlers = std::make_shared<std::vector<Handler<Args...>>>();
        else if (_handlers.use_count() > 1) _handlers = std::make_shared<std::vector<Handler<Args...>>>(*_handlers);
        std::erase_if(*_handlers, [](auto& h) { return !h.Alive(); });
        return *_handlers;
    }
    std::shared_ptr<std::vector<Handler<Args...>>> _handlers;
};

// An object's handlers on any number of events, removed by Clear or with their owner. The events may be destroyed first.
class Subscriptions {
public:
    template <class... Args, class T, class C> void Add(Event<Args...>& event, T* target, void (C::*method)(Args...)) {
        event.Add(Own(target, method));
    }
    template <class... Args, class T, class C> Handler<Args...> Own(T* target, void (C::*method)(Args...)) {   // for lists of handlers that aren't an Event
        if (!_term) _term = std::make_unique<Thing>();
        Handler<Args...> handler(target, method);
        handler._term = _term.get();
        return handler;
    }
    void Clear() { _term.reset(); }                       // from here on none of them is called, not even by a Raise in progress
private:
    std::unique_ptr<Thing> _term;                         // the handlers are valid while it exists
};
