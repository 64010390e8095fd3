#include "engine/scene/world.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/scene/assets.h"
#include <algorithm>

namespace {
Family& Roots() { static auto* roots = new Family; return *roots; }

constexpr size_t AssetsPerFrame = 8;                      // so many are built in each frame for a scene that loads in the background
constexpr int LastRounds = 8;                             // a scene that ends is cleared up to this often, as last hooks may create objects

std::string sceneName, nextScene;
std::shared_ptr<SceneLoad> background;
std::vector<Ref<Component>> starting;                     // enabled components whose start hook hasn't run yet
std::vector<Component*> waking;                           // being enabled or disabled now. Used as a stack: nested calls append their entries and remove them again
struct Doomed { Thing* thing; uint32_t doom; const Family* left; };   // left: the list that the object was in
std::vector<Doomed> graveyard;
uint32_t dooms = 0;
struct LateDeath { Ref<Thing> thing; double time; };
std::vector<LateDeath> lateDeaths;
}

std::span<GameObject* const> RootObjects() { return Roots().Living(); }
Family& GameObject::Siblings(GameObject* parent) { return parent ? parent->_children : Roots(); }

// ---- activating and deactivating ----

void World::Enable(Component* c) {
    if (c->_live || DoomOf(c)) return;                    // last hooks may try, but what was destroyed is never enabled again
    c->_live = true;
    c->_liveIndex = int(c->_type->live.size());
    c->_type->live.push_back(c);
    if (!c->_started) {
        if (c->_type->Has(Hook::Start)) starting.push_back(c); else c->_started = true;
    }
    c->OnEnlist();
    Guard(c->_type->name.c_str(), [&] { c->OnEnable(); });
}

void World::Disable(Component* c, bool told) {
    if (!c->_live) return;
    c->_live = false;
    c->_type->live[size_t(c->_liveIndex)] = nullptr;
    c->_type->holes = true;
    if (told) Guard(c->_type->name.c_str(), [&] { c->OnDisable(); });
    c->OnDelist();
}

void World::Switch(GameObject* o, bool active) {
    o->_active = active;
    for (Component* c : o->_components) waking.push_back(c);
    for (GameObject* child : o->_children) if (child->_activeSelf) Switch(child, active);
}

void World::Wake(Component* c) {
    if (std::exchange(c->_woken, true)) return;
    Guard(c->_type->name.c_str(), [&] { c->Awake(); });
    c->_awake = true;
}

void World::WakeNew(Component* c) {
    Wake(c);
    if (c->_enabled && c->Alive() && c->gameObject->_active) Enable(c);
}

void World::WakeTree(GameObject* top) {
    size_t from = waking.size();
    Switch(top, true);
    size_t to = waking.size();
    for (size_t i = from; i < to; i++) {
        Component* c = waking[i];
        if (c->Alive() && c->gameObject->_active) Wake(c);
    }
    for (size_t i = from; i < to; i++) {
        Component* c = waking[i];
        if (c->_awake && c->_enabled && c->Alive() && c->gameObject->_active) Enable(c);
    }
    waking.resize(from);
}

void World::SleepTree(GameObject* top) {
    size_t from = waking.size();
    Switch(top, false);
    size_t to = waking.size();
    for (size_t i = from; i < to; i++) {
        Component* c = waking[i];
        Routines::StopAll(c);
        if (!c->gameObject->_active) Disable(c);          // a hook may have activated it again
    }
    waking.resize(from);
}

// ---- destroying ----

void World::Doom(Thing* thing, uint32_t doom) { HandleTable::entries[thing->_slot].doomed = doom; }
uint32_t World::DoomOf(const Thing* thing) { return HandleTable::entries[thing->_slot].doomed; }

void World::DoomTree(GameObject* top, uint32_t doom) {
    top->_destroyed = true;
    Doom(top, doom);
    for (Component* c : top->_components) Doom(c, doom);
    for (GameObject* child : top->_children) DoomTree(child, doom);
}

void World::Condemn(GameObject* object, uint32_t doom) {
    GameObject* parent = object->_parent;
    DoomTree(object, doom);
    graveyard.push_back({object, doom, &GameObject::Siblings(parent)});
    object->Leave();
    if (parent) parent->NotifyChildrenChanged();
}

void Destroy(Thing* thing) {
    if (!thing || World::DoomOf(thing)) return;         // destroyed already, although last hooks can still use it
    if (auto* object = dynamic_cast<GameObject*>(thing)) World::Condemn(object, ++dooms);
    else if (auto* c = dynamic_cast<Component*>(thing)) {
        std::erase(c->gameObject->_components, c);
        World::Doom(c, ++dooms);
        graveyard.push_back({c, dooms, nullptr});
    } else LogError("only objects and components can be destroyed, not a " + TypeName(typeid(*thing).name()));
}

void DestroyChildren(GameObject* parent) {
    if (!parent) return;
    auto all = std::vector<GameObject*>(parent->Children().begin(), parent->Children().end());
    for (GameObject* child : all) Destroy(child);
}

void Destroy(Thing* thing, float delay) {
    if (delay <= 0) return Destroy(thing);
    if (thing) lateDeaths.push_back({thing, Time::time + delay});
}

// Calls the disable hooks of all, then the destroy hooks of all. They are freed afterwards, so until then they reach each other.
void World::LastHooks(size_t from, bool told) {
    auto each = [](auto& self, Thing* t, auto& act) -> void {
        auto* object = dynamic_cast<GameObject*>(t);
        if (!object) return act(static_cast<Component*>(t));
        for (size_t i = 0; i < object->_components.size(); i++) act(object->_components[i]);
        for (size_t i = 0; i < object->_children.Living().size(); i++) self(self, object->_children.Living()[i], act);
    };
    size_t to = graveyard.size();
    auto disable = [&](Component* c) { Routines::StopAll(c); Disable(c, told); };
    auto destroy = [&](Component* c) { if (c->_awake && told) Guard(c->_type->name.c_str(), [&] { c->OnDestroy(); }); };
    for (size_t i = from; i < to; i++) { HandleTable::openDoom = graveyard[i].doom; each(each, graveyard[i].thing, disable); }
    for (size_t i = from; i < to; i++) { HandleTable::openDoom = graveyard[i].doom; each(each, graveyard[i].thing, destroy); }
    HandleTable::openDoom = 0;
}

void World::FreeDestroyed(bool told) {
    for (size_t i = 0; i < lateDeaths.size();) {
        if (lateDeaths[i].thing && lateDeaths[i].time > Time::time) { i++; continue; }
        Thing* due = lateDeaths[i].thing.get();
        lateDeaths.erase(lateDeaths.begin() + long(i));
        Destroy(due);
    }
    for (size_t from = 0; from < graveyard.size();) {     // last hooks may destroy more
        size_t to = graveyard.size();
        LastHooks(from, told);
        Routines::FreeEnded();                            // before the objects, which their locals may still use
        from = to;
    }
    for (auto& dead : graveyard) if (dead.left) dead.left->Living();   // removes it from the list
    for (const ComponentType* type : TypesInStepOrder()) {
        if (!type->holes) continue;
        type->holes = false;
        std::erase(type->live, nullptr);
        for (size_t i = 0; i < type->live.size(); i++) type->live[i]->_liveIndex = int(i);
    }
    auto free = [](auto& self, Thing* t) -> void {
        if (auto* object = dynamic_cast<GameObject*>(t)) {
            for (Component* c : object->_components) delete c;
            for (GameObject* child : object->_children) self(self, child);
        }
        delete t;
    };
    for (size_t i = 0; i < graveyard.size(); i++) free(free, graveyard[i].thing);
    graveyard.clear();
}

// ---- scenes ----

void World::LoadScene(const std::string& name) {
    background = nullptr;
    nextScene = name;
}

std::shared_ptr<SceneLoad> World::LoadSceneInBackground(const std::string& name) {
    auto missing = MissingAssets(name);
    if (!missing) return nullptr;
    nextScene.clear();
    return background = std::make_shared<SceneLoad>(name, std::move(*missing));
}

// A fixed number per frame instead of a time limit, as the same seed has to give the same run.
void SceneLoad::GetReady() {
    for (size_t i = 0; i < AssetsPerFrame && _built < _missing.size(); i++) Assets::Find(_missing[_built++]);
    _progress = _built == _missing.size() ? Ready : Ready * float(_built) / float(_missing.size());
}
bool World::Awaits(const SceneLoad& load) { return background.get() == &load; }
const std::string& World::SceneName() { return sceneName; }

void World::ChangeScene() {
    auto load = background;
    if (load) {
        load->GetReady();
        if (load->_progress < SceneLoad::Ready || !load->mayActivate) return;
        background = nullptr;
        nextScene = load->name;
    }
    if (nextScene.empty()) return;
    std::string name = std::exchange(nextScene, "");
    auto scene = Assets::Find<Template>(name);
    if (!scene) return LogError("there is no scene '" + name + "'");
    bool beside = load && load->additive;
    if (!beside) EndScene(false);
    if (!beside || load->becomesActive) sceneName = name;
    GameObject* holder = Instantiate(scene);              // its parts are activated in their order, then each becomes a root
    auto parts = std::vector<GameObject*>(holder->Children().begin(), holder->Children().end());
    for (GameObject* part : parts) part->SetParent(nullptr);
    Destroy(holder);
    if (load) load->_progress = 1;
}

void World::EndScene(bool survivorsToo) {
    auto ends = [&](GameObject* root) { return survivorsToo || !root->surviveSceneLoads; };
    for (int round = 1; round <= LastRounds; round++) {   // once more for what last hooks created
        uint32_t doom = ++dooms;                          // destroyed as one batch, so that `OnDestroy` can still reach the others
        auto old = Roots().Living();
        for (GameObject* root : old) if (ends(root)) Condemn(root, doom);
        FreeDestroyed(round < LastRounds);
        auto left = std::ranges::find_if(Roots().Living(), ends);
        if (left == Roots().Living().end()) return;
        if (round == LastRounds - 1) LogError("the scene can't end: last hooks create '" + (*left)->name + "' ever anew. It goes without them");
    }
}

void World::Clear() {
    background = nullptr;
    nextScene.clear();
    sceneName.clear();
    EndScene(true);
    lateDeaths.clear();
    starting.clear();
}

// ---- the steps of a frame ----

void World::StartHooks() {
    for (size_t i = 0; i < starting.size(); i++) {        // a start hook may create more
        Component* c = starting[i].get();
        if (!c || c->_started || !c->_live) continue;     // disabled meanwhile: enabling it will add it again
        c->_started = true;
        Guard(c->_type->name.c_str(), [&] { c->Start(); });
    }
    starting.clear();
}

void World::RunHook(Hook hook, void (Component::*method)()) {
    for (const ComponentType* type : TypesInStepOrder()) {
        if (!type->Has(hook)) continue;
        for (size_t i = 0, n = type->live.size(); i < n; i++) {
            Component* c = type->live[i];
            if (c && c->_started && c->Alive()) Guard(type->name.c_str(), [&] { (c->*method)(); });
        }
    }
}

void World::FixedHooks() { RunHook(Hook::FixedUpdate, &Component::FixedUpdate); }
void World::FrameHooks() { RunHook(Hook::Update, &Component::Update); }
void World::LateHooks() { RunHook(Hook::LateUpdate, &Component::LateUpdate); }

template <class Do> static void TellAll(Hook hook, Do tell) {
    for (const ComponentType* type : TypesInStepOrder()) {
        if (!type->Has(hook)) continue;
        auto all = type->live;
        for (Component* c : all) if (c && c->Alive()) Guard(type->name.c_str(), [&] { tell(c); });
    }
}
void World::ApplicationPause(bool paused) { TellAll(Hook::ApplicationPause, [&](Component* c) { c->OnApplicationPause(paused); }); }
void World::ApplicationFocus(bool focused) { TellAll(Hook::ApplicationFocus, [&](Component* c) { c->OnApplicationFocus(focused); }); }
void World::ApplicationQuit() { TellAll(Hook::ApplicationQuit, [](Component* c) { c->OnApplicationQuit(); }); }

// ---- lookups by name ----

template <class Fits> static GameObject* Search(std::span<GameObject* const> among, Fits fits) {
    for (GameObject* o : among) {
        if (!o->ActiveInHierarchy()) continue;
        if (fits(o)) return o;
        if (GameObject* found = Search(o->Children(), fits)) return found;
    }
    return nullptr;
}
Lookup<GameObject> FindObject(std::string_view name) { return Lookup(Search(RootObjects(), [&](GameObject* o) { return o->name == name; })); }
Lookup<GameObject> FindWithTag(std::string_view tag) { return Lookup(Search(RootObjects(), [&](GameObject* o) { return o->tag == tag; })); }
