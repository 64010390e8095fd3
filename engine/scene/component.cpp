#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "engine/scene/world.h"
#include <algorithm>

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

void RegisterComponentType(const ComponentType& type) { Types().push_back(&type); }

const ComponentType* FindComponentType(std::string_view name) {
    for (auto* t : Types()) if (t->name == name) return t;
    return nullptr;
}

std::vector<std::string_view> ComponentTypeNames() {
    std::vector<std::string_view> names;
    for (auto* t : Types()) names.push_back(t->name);
    return names;
}

static std::vector<std::string>& StepOrder() { static auto* order = new std::vector<std::string>; return *order; }

void SetStepOrder(std::initializer_list<const char*> names) { StepOrder().assign(names.begin(), names.end()); }

const std::vector<const ComponentType*>& TypesInStepOrder() {
    static size_t sortedTypes = 0, sortedNames = 0;
    auto& types = Types();
    auto& order = StepOrder();
    if (types.size() == sortedTypes && order.size() == sortedNames) return types;
    auto position = [&](const std::string& name) { return int(std::find(order.begin(), order.end(), name) - order.begin()); };
    int rest = position("...");
    for (auto* t : types) { int p = position(t->name); t->order = p == int(order.size()) ? rest : p; }
    std::sort(types.begin(), types.end(), [](auto* a, auto* b) { return a->order != b->order ? a->order < b->order : a->name < b->name; });
    sortedTypes = types.size();
    sortedNames = order.size();
    return types;
}
