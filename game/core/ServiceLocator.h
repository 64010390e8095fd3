// Finds a service by its interface, for code that shouldn't know the manager behind it. A destroyed service counts as absent.
#pragma once
#include "engine/base/ref.h"
#include "engine/base/text.h"
#include <functional>
#include <stdexcept>

class ServiceLocator {
public:
    template <class T> static void Register(T* service);  // `service` is a Thing, as managers are. It replaces an earlier one
    template <class T> static void RegisterFactory(std::function<T*()> factory);   // called by the first Get, which keeps its product
    template <class T> static T* Get();                   // may be nullptr
    template <class T> static T& GetRequired();
    template <class T> static bool TryGet(T*& service) { return (service = Get<T>()) != nullptr; }
    template <class T> static bool IsRegistered() { return of<T>.service || of<T>.factory; }
    template <class T> static void Unregister() { of<T>.Clear(); }
    template <class T> static void Unregister(T* service) { if (of<T>.service == service) of<T>.service = nullptr; }
    static void Clear() { for (Entry* e = first; e; e = e->next) e->Clear(); }
    static int Count() { int n = 0; for (Entry* e = first; e; e = e->next) n += e->Count(); return n; }   // counts services and factories

private:
    struct Entry {                                        // there is one for each interface in use
        Entry() : next(first) { first = this; }
        virtual void Clear() = 0;
        virtual int Count() const = 0;
        Entry* next;
    };
    template <class T> struct EntryOf final : Entry {
        Ref<T> service;
        std::function<T*()> factory;
        void Clear() override { service = nullptr; factory = nullptr; }
        int Count() const override { return bool(service) + bool(factory); }
    };
    static inline constinit Entry* first = nullptr;
    template <class T> static inline EntryOf<T> of;
    static void Warn(const char* what, const std::string& type);
};

template <class T> void ServiceLocator::Register(T* service) {
    if (!service) return Warn("Attempted to register null service: ", TypeName<T>());
    if (of<T>.service) Warn("Overwriting existing service: ", TypeName<T>());
    of<T>.service = service;
}

template <class T> void ServiceLocator::RegisterFactory(std::function<T*()> factory) {
    if (!factory) return Warn("Attempted to register null factory: ", TypeName<T>());
    of<T>.factory = std::move(factory);
}

template <class T> T* ServiceLocator::Get() {
    auto& entry = of<T>;
    if (!entry.service && entry.factory) entry.service = entry.factory();
    return entry.service.get();
}

template <class T> T& ServiceLocator::GetRequired() {
    if (T* service = Get<T>()) return *service;
    throw std::logic_error("[ServiceLocator] Required service not registered: " + TypeName<T>());
}
