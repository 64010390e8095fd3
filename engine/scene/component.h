// Components give objects their behaviour. A component overrides the hooks it needs; only those are ever called.
#pragma once
#include "engine/base/describe.h"
#include "engine/base/ref.h"
#include "engine/scene/routine.h"

class GameObject;
class Collider;
struct Collision;
struct ComponentType;

class Component : public Thing {
public:
    GameObject* gameObject = nullptr;                     // the owner: never null while the component exists

    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);                        // stops the frame hooks; routines and contact hooks go on
    bool IsActiveAndEnabled() const;
    const ComponentType& Type() const { return *_type; }

    template <class T> Lookup<T> GetComponent() const;     // see GameObject
    template <class T> Lookup<T> GetComponentInChildren(bool includeInactive = false) const;
    template <class T> Lookup<T> GetComponentInParent() const;

    // Runs up to its first wait inside this call, then once per frame. Ends with the component, or when its object
    // is deactivated. On an inactive object nothing starts.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle& handle);              // may be the running one: it still finishes its current step
    void StopAllRoutines();

    // ---- hooks, in the order in which they are called ----
    virtual void Awake() {}                               // runs inside Instantiate or AddComponent, or once the object becomes active
    virtual void OnEnable() {}
    virtual void Start() {}                               // before the first step of any kind
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}                          // after routines and skeletons, before layout and drawing
    virtual void OnDisable() {}
    virtual void OnDestroy() {}                           // at the end of the frame; the object still reaches its parts

    virtual void OnTriggerEnter(Collider&) {}             // contacts arrive after the physics step, also at disabled components
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnCollisionEnter(const Collision&) {}
    virtual void OnCollisionStay(const Collision&) {}
    virtual void OnCollisionExit(const Collision&) {}

    virtual void OnApplicationPause(bool) {}              // true: the game goes to the background; false: it is back
    virtual void OnApplicationFocus(bool) {}
    virtual void OnApplicationQuit() {}
    virtual void OnChildrenChanged() {}
    virtual void OnParentChanged() {}                     // also called on inactive objects
    virtual void OnValidate() {}                          // after its template was loaded: corrects authored values

    void Describe(Fields&) {}
private:
    friend class GameObject;
    friend class World;
    friend class TemplateBuilder;
    friend class TemplateCloner;
    // These register the component for drawing, the canvas or contacts: before OnEnable and after OnDisable, whether or not those
    // are overridden.
    virtual void OnEnlist() {}
    virtual void OnDelist() {}

    const ComponentType* _type = nullptr;
    int _liveIndex = -1, _cloneIndex = 0;
    bool _enabled = true, _woken = false, _awake = false, _live = false, _started = false;
    // woken: Awake has begun. awake: it has ended. live: between OnEnable and OnDisable
};

enum class Hook : uint32_t {
    Start, FixedUpdate, Update, LateUpdate,
    Trigger, Collision, ApplicationPause, ApplicationFocus, ApplicationQuit, ChildrenChanged, ParentChanged, Count
};

struct ComponentType {
    std::string name;
    Component* (*make)();
    const TypeInfo& (*fields)();
    uint32_t hooks;
    bool Has(Hook h) const { return hooks >> int(h) & 1; }

    mutable std::vector<Component*> live;                 // in the order in which they were enabled; null entries are removed between frames
    mutable bool holes = false;
    mutable int number = 0;                               // the types are numbered in the order of their registration
};

const ComponentType* FindComponentType(std::string_view name);
std::vector<std::string_view> ComponentTypeNames();
void RegisterComponentType(const ComponentType& type);

// Which types step before which: first those named before "...", then all others, then those after it. Reports unknown names.
void SetStepOrder(std::initializer_list<const char*> names);
const std::vector<const ComponentType*>& TypesInStepOrder();

// ---- how a class becomes a component type: COMPONENT(PlayerController) in its .cpp ----

template <class T> constexpr uint32_t HooksOf() {
    uint32_t bits = 0;
#define OVERRIDES(HOOK, METHOD, ...) \
    if constexpr (!std::is_same_v<decltype(&T::METHOD), void (Component::*)(__VA_ARGS__)>) bits |= 1u << int(Hook::HOOK);
    OVERRIDES(Start, Start)
    OVERRIDES(FixedUpdate, FixedUpdate)
    OVERRIDES(Update, Update)
    OVERRIDES(LateUpdate, LateUpdate)
    OVERRIDES(Trigger, OnTriggerEnter, Collider&)
    OVERRIDES(Trigger, OnTriggerStay, Collider&)
    OVERRIDES(Trigger, OnTriggerExit, Collider&)
    OVERRIDES(Collision, OnCollisionEnter, const Collision&)
    OVERRIDES(Collision, OnCollisionStay, const Collision&)
    OVERRIDES(Collision, OnCollisionExit, const Collision&)
    OVERRIDES(ApplicationPause, OnApplicationPause, bool)
    OVERRIDES(ApplicationFocus, OnApplicationFocus, bool)
    OVERRIDES(ApplicationQuit, OnApplicationQuit)
    OVERRIDES(ChildrenChanged, OnChildrenChanged)
    OVERRIDES(ParentChanged, OnParentChanged)
#undef OVERRIDES
    return bits;
}

template <class T> const ComponentType& ComponentTypeOf() {
    static const ComponentType& type = *[] {
        auto* t = new ComponentType{TypeName<T>(), []() -> Component* { return new T; }, TypeInfoOf<T>, HooksOf<T>(), {}, false, 0};
        RegisterComponentType(*t);
        return t;
    }();
    return type;
}

// The component as a T, or nullptr: like dynamic_cast, which is called only once for each class of components.
template <class T> T* As(Component* c) {
    enum : int { Unknown = -2, No = -1 };
    static std::vector<int> offsets;                      // where the T lies in a component, by the number of its class
    auto* start = reinterpret_cast<char*>(c);
    size_t number = size_t(c->Type().number);
    if (number >= offsets.size()) offsets.resize(number + 1, Unknown);
    if (offsets[number] == Unknown) {
        T* t = dynamic_cast<T*>(c);
        offsets[number] = t ? int(reinterpret_cast<char*>(t) - start) : No;
    }
    return offsets[number] == No ? nullptr : reinterpret_cast<T*>(start + offsets[number]);
}
#define COMPONENT(T) [[maybe_unused]] static const ComponentType& componentType##T = ComponentTypeOf<T>();
