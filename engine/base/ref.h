// Handles: a Ref names an object, component or asset, and tests false from the moment its target is destroyed.
#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>

class Thing;

// One entry for every Thing that exists. A handle is valid while its generation equals the entry's.
struct HandleTable {
    struct Entry { uint32_t generation, doomed; };       // doomed: the number of the batch in which it is destroyed; 0 while it lives
    static inline constinit Entry* entries = nullptr;
    static inline constinit uint32_t openDoom = 0;       // the batch whose last hooks run now. Its objects still reach each other
    static bool Alive(uint32_t slot, uint32_t generation) {
        if (!generation) return false;
        const Entry& e = entries[slot];
        return e.generation == generation && (!e.doomed || e.doomed == openDoom);
    }
};

// Base of all classes that a Ref can point to. Plain classes that subscribe to events derive from it directly.
class Thing {
public:
    Thing();
    Thing(const Thing&) = delete;
    Thing& operator=(const Thing&) = delete;
    virtual ~Thing();
    uint64_t Id() const { return uint64_t(_generation) << 32 | _slot; }   // never used twice in a process
    bool Alive() const { return HandleTable::Alive(_slot, _generation); }
    static void* operator new(size_t size);              // recycles memory, so a steady frame allocates nothing
    static void operator delete(void* memory, size_t size);
private:
    friend class World;
    template <class> friend class Ref;
    uint32_t _slot, _generation;
};

// Raised by a call through an empty handle. The dispatcher of the hook, event or routine catches it.
struct EmptyRef : std::runtime_error {
    explicit EmptyRef(const char* type);
};

// Result of a lookup: a plain pointer for immediate use, but a call through an empty one raises the same error as through
// an empty Ref. Keep it as `auto x = GetComponent<T>()`.
template <class T> class Lookup {
public:
    explicit Lookup(T* target) : _target(target) {}
    Lookup(std::nullptr_t) : _target(nullptr) {}
    operator T*() const { return _target; }
    T* operator->() const { if (_target) return _target; throw EmptyRef(typeid(T).name()); }
    T& operator*() const { return *operator->(); }
private:
    T* _target;
};

template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target) {
        if (!target) return;
        const Thing* thing;
        if constexpr (std::is_base_of_v<Thing, T>) thing = target; else thing = dynamic_cast<const Thing*>(target);
        if (thing) { _slot = thing->_slot; _generation = thing->_generation; } else _target = nullptr;
    }
    template <class U> requires std::is_convertible_v<U*, T*> Ref(Lookup<U> found) : Ref(static_cast<T*>(found)) {}
    template <class U> requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : _target(other._target), _slot(other._slot), _generation(other._generation) {}

    T* get() const { return HandleTable::Alive(_slot, _generation) ? _target : nullptr; }
    explicit operator bool() const { return HandleTable::Alive(_slot, _generation); }
    T* operator->() const { if (T* t = get()) return t; throw EmptyRef(typeid(T).name()); }
    T& operator*() const { return *operator->(); }
    uint64_t Id() const { return uint64_t(_generation) << 32 | _slot; }   // unchanged after the target is destroyed

    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    template <class U> friend bool operator==(const Ref& a, Lookup<U> b) { return a.get() == static_cast<U*>(b); }
private:
    template <class> friend class Ref;
    T* _target = nullptr;
    uint32_t _slot = 0, _generation = 0;
};

template <class T> struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& r) const { return std::hash<uint64_t>()(r.Id()); }
};

// Recycled memory, for everything that is often created and destroyed during a run.
void* TakeMemory(size_t size);
void GiveMemory(void* memory, size_t size);
