#include "engine/scene/component.h"
#include "engine/base/log.h"
#include "engine/scene/object.h"
#include "engine/scene/world.h"
#include <algorithm>
#include <unordered_map>

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    if (!_awake || !gameObject->_active) return;
    if (enabled) World::Enable(this); else World::Disable(this);
}

bool Component::IsActiveAndEnabled() const { return _enabled && gameObject->_active && Alive(); }

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!gameObject->_active || !Alive()) return {};
    return Routines::Start(this, std::move(routine));
}
void Component::StopRoutine(RoutineHandle& handle) { Routines::Stop(handle); }
void Component::StopAllRoutines() { Routines::StopAll(this); }

// ---- the list of component types ----

static std::vector<const ComponentType*>& Types() { static auto* types = new std::vector<const ComponentType*>; return *types; }
static std::vector<std::string>& StepOrder() { static auto* order = new std::vector<std::string>; return *order; }
static std::unordered_map<std::string_view, const ComponentType*>& TypesByName() { static auto* types = new std::unordered_map<std::string_view, const ComponentType*>; return *types; }
static bool typesAreSorted = false;

void RegisterComponentType(const ComponentType& type) {
    type.number = int(Types().size());
    Types().push_back(&type);
    TypesByName().emplace(type.name, &type);
    typesAreSorted = false;
}

void SetStepOrder(std::initializer_list<const char*> names) {
    StepOrder().assign(names.begin(), names.end());
    for (auto& name : StepOrder()) if (name != "..." && !FindComponentType(name)) LogError("the step order names a component that doesn't exist: " + name);
    typesAreSorted = false;
}

const ComponentType* FindComponentType(std::string_view name) {
    auto found = TypesByName().find(name);
    return found == TypesByName().end() ? nullptr : found->second;
}

std::vector<std::string_view> ComponentTypeNames() {
    std::vector<std::string_view> names;
    for (auto* t : Types()) names.push_back(t->name);
    return names;
}

const std::vector<const ComponentType*>& TypesInStepOrder() {
    auto& types = Types();
    if (std::exchange(typesAreSorted, true)) return types;
    const auto& order = StepOrder();
    auto named = [&](const std::string& name) { return std::find(order.begin(), order.end(), name); };
    auto place = [&](const ComponentType* t) {
        auto found = named(t->name);
        return found == order.end() ? named("...") : found;
    };
    std::sort(types.begin(), types.end(), [&](auto* a, auto* b) { return place(a) != place(b) ? place(a) < place(b) : a->name < b->name; });
    return types;
}
