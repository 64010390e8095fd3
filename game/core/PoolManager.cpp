/*
 * Keeps a pool for each template and moves objects between its waiting list and its in-use list.
 * Get takes the longest waiting object or creates one, restores, places and activates it, and then
 * calls its spawn hooks; Return calls the despawn hooks, deactivates the object and puts it in the
 * waiting list. A PooledInstance on the object ties it to its pool and tells whether it is waiting
 * or in use. Hooks run in the middle of both paths and may call the manager again, so the order in
 * which flags, lists and hooks are handled matters.
 */
#include "game/core/PoolManager.h"
#include "engine/base/format.h"
#include "game/core/LevelItemBase.h"
#include "game/core/Logger.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"

void PoolManager::Awake() {
    // Only a manager that becomes the instance offers itself as the service.
    if (BecomeInstance(this)) ServiceLocator::Register<IPoolService>(this);
}

template <class... Args> void PoolManager::Log(const char* format, const Args&... args) const {
    if (enableLogs) Logger::LogInfo("[PoolManager] " + Format(format, args...), Tags::Pool);
}

static constexpr size_t UsualPoolSize = 16;

static void WarnOfPool(const std::string& message) { Logger::LogWarning("[PoolManager] " + message, Tags::Pool); }

// ---- pools ----

PoolManager::Pool* PoolManager::Find(const Template* prefab) const {
    auto found = _pools.find(prefab);
    return found == _pools.end() ? nullptr : found->second.get();
}

// Needs a prefab that isn't null, as its name is read. The reference stays valid until Clear drops
// the pool.
PoolManager::Pool& PoolManager::GetOrCreatePool(const Template* prefab) {
    if (Pool* pool = Find(prefab)) return *pool;
    Pool& pool = *(_pools[prefab] = std::make_unique<Pool>());
    pool.prefab = prefab;
    // Copied once, so a later change of defaultMaxSize affects only pools that are created after
    // it.
    pool.MaxSize = defaultMaxSize;
    // This saves early reallocations and is no limit: both lists can grow beyond it.
    pool.Available.reserve(UsualPoolSize);
    pool.InUse.reserve(UsualPoolSize);
    pool.Root = new GameObject("[Pool] " + prefab->name, gameObject);
    Log("Created pool for: {0}", prefab->name);
    OnPoolCreated(prefab);
    return pool;
}

void PooledInstance::SetInUse(bool inUse) {
    // Ignoring an unchanged state keeps an instance from being listed twice. The lists belong to
    // the current `_pool`, so that has to be set before an object is marked as used.
    if (!_pool || inUse == _inUse) return;
    _inUse = inUse;
    auto& all = _pool->InUse;
    if (inUse) {
        all.push_back(this);
        // The peak doesn't fall when objects come back: after taking three, returning two and
        // taking one more, it is still 3.
        _pool->PeakUsage = std::max(_pool->PeakUsage, int(all.size()));
    } else std::erase_if(all, [&](auto& other) { return other.Id() == Id(); });   // compares ids, as the Refs of destroyed objects are empty
}

// ---- taking out ----

GameObject* PoolManager::TakeWaiting(Pool& pool) {
    // Each entry is removed as it is looked at, so the search ends. If the first of three was
    // destroyed and the second is usable, the second is returned and the third keeps waiting.
    while (!pool.Available.empty()) {
        GameObject* instance = pool.Available.front().get();
        pool.Available.erase(pool.Available.begin());
        if (!instance) continue;                          // destroyed meanwhile
        instance->GetComponent<PooledInstance>()->_waiting = false;
        if (!instance->ActiveInHierarchy()) return instance;
        // Somebody activated this object while it waited, so it is left to them. It no longer
        // counts as waiting, and a later Return can accept it again.
        WarnOfPool("Active object found in pool: " + pool.prefab->name + ". Skipping.");
    }
    return nullptr;
}

GameObject* PoolManager::Create(Pool& pool, Vec3 position, const Quat& rotation, GameObject* parent) {
    GameObject* instance = nullptr;
    // An exception during the creation is caught here, and the caller gets nullptr instead.
    if (!Guard("PoolManager", [&] { instance = Instantiate(pool.prefab, position, rotation, parent); })) {
        WarnOfPool("Failed to instantiate: " + pool.prefab->name);
        return nullptr;
    }
    if (instance->IsDestroyed()) return nullptr;          // destroyed by its own Awake
    auto* known = instance->AddComponent<PooledInstance>();
    known->_pool = &pool;
    // Under an inactive parent the creation hooks haven't run yet. The snapshot is then left to
    // Get, which takes it after activating the object.
    if (instance->ActiveInHierarchy()) known->_created.emplace(instance);
    // Counts creations, not living objects: destroying one doesn't lower it.
    pool.TotalCreated++;
    Log("Created new: {0} (total: {1})", pool.prefab->name, pool.TotalCreated);
    return instance;
}

// ---- notifying the items ----

// If a component throws, that is reported, and the next one is still called.
template <class Do> static void Tell(Component* c, const char* complaint, Do call) {
    try { call(); }
    catch (const std::exception& e) {
        ReportFault(c->Type().name.c_str(), &e);
        WarnOfPool(complaint + std::string(e.what()));
    }
}

// Calls the components that the object itself has now. `gathered` is used as a stack: a call may take or return other objects,
// and then appends their components and removes them again.
template <class Do> static void TellPoolables(GameObject* instance, const char* complaint, Do call) {
    static std::vector<Ref<Component>> gathered;
    // If this call put three components at 0 to 2, a nested call starts at 3 and shrinks the list
    // back to 3 when it is done, so the outer entries stay where they are.
    size_t from = gathered.size();
    for (Component* c : instance->Components()) if (dynamic_cast<IPoolable*>(c)) gathered.push_back(c);
    // Goes by index because a nested call may make the vector reallocate. The Ref is checked each
    // time, as an earlier hook may have destroyed a later component.
    for (size_t i = from, to = gathered.size(); i < to; i++)
        if (Component* c = gathered[i].get()) Tell(c, complaint, [&] { call(*dynamic_cast<IPoolable*>(c)); });
    gathered.resize(from);
}

static void NotifySpawn(GameObject* instance, const Template* prefab) {
    LevelItemBase* item = instance->GetComponent<LevelItemBase>();
    // The reset comes before the spawn hooks, so that they start from a clean item and their
    // changes aren't wiped out.
    if (item) Tell(item, "ResetState error: ", [&] { item->ResetState(); });
    TellPoolables(instance, "OnSpawn error: ", [&](IPoolable& p) { p.SetPoolPrefab(prefab); p.OnSpawn(); });
    // An item that is also an IPoolable was already called above. This check keeps its OnSpawn
    // from running twice.
    if (item && !dynamic_cast<IPoolable*>(item)) Tell(item, "OnSpawn error: ", [&] { item->OnSpawn(); });
}

GameObject* PoolManager::Get(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent) {
    if (!prefab) return nullptr;
    Pool& pool = GetOrCreatePool(prefab);
    if (!parent) parent = pool.Root.get();
    GameObject* instance = TakeWaiting(pool);
    if (instance) {
        // Restoring comes before the placement, so the caller's position, rotation and parent have
        // the last word.
        if (auto& created = instance->GetComponent<PooledInstance>()->_created) created->Restore();
        instance->SetPosition(position);
        instance->SetRotation(rotation);
        instance->SetParent(parent);
        // The last user or the former parent may have left another scale, so the template's own is
        // set again after the change of parent.
        instance->SetLocalScale(prefab->Prototype()->LocalScale());
        Log("Reused: {0}", prefab->name);
    } else if (!(instance = Create(pool, position, rotation, parent))) return nullptr;
    PooledInstance* known = instance->GetComponent<PooledInstance>();
    // Marked before the activation, so that a hook which returns the object at once finds it in
    // use and takes it off the list.
    known->SetInUse(true);
    auto gone = [&] { return known->_waiting || instance->IsDestroyed(); };   // its own hooks may give it back at once
    instance->SetActive(true);
    if (gone()) return nullptr;
    // Covers objects that were created inactive and those that joined the pool through Return. It
    // is taken before NotifySpawn, so that the changes of the spawn hooks don't become part of the
    // restored state.
    if (!known->_created) known->_created.emplace(instance);
    NotifySpawn(instance, prefab);
    // Checked again after the hooks, so that neither the subscribers nor the caller receive an
    // object that has already gone back.
    if (gone()) return nullptr;
    OnObjectGet(prefab, instance);
    return instance;
}

// ---- putting back ----

void PoolManager::Return(GameObject* instance) {
    if (!instance) return;
    if (const Template* prefab = GetPrefab(instance)) return Return(prefab, instance);
    WarnOfPool("Unknown instance returned: " + instance->name + ". Destroying.");
    Destroy(instance);
}

void PoolManager::Return(const Template* prefab, GameObject* instance) {
    if (!prefab || !instance || instance->IsDestroyed()) return;
    Pool& pool = GetOrCreatePool(prefab);
    auto* known = instance->GetOrAddComponent<PooledInstance>();
    // Has to come before `_pool` changes: the object leaves the list of the pool it was taken
    // from, even if it is returned to another one.
    known->SetInUse(false);
    if (known->_waiting && known->_pool == &pool) return Log("Double return (already in pool): {0}", instance->name);
    if (!instance->ActiveSelf() && !instance->ActiveInHierarchy()) return Log("Return skipped (already inactive): {0}", instance->name);
    if (pool.MaxSize > 0 && int(pool.Available.size()) >= pool.MaxSize) {
        // The link is cut first, so GetPrefab no longer names a pool for an object that is about
        // to go. With a MaxSize of 2 and two objects waiting, a third one ends here.
        known->_pool = nullptr;
        Destroy(instance);
        return Log("Pool full, destroyed: {0}", prefab->name);
    }
    known->_pool = &pool;
    known->_waiting = true;                               // set before OnDespawn, which may return it again
    TellPoolables(instance, "OnDespawn error: ", [](IPoolable& p) { p.OnDespawn(); });
    instance->SetActive(false);
    // If the root is gone, the manager's own object serves as the parent.
    GameObject* root = pool.Root ? pool.Root.get() : gameObject;
    instance->SetParent(root, false);
    if (instance->Parent() != root) return;               // it is being destroyed together with its parent
    // Listed only after the hooks have run, so a Get that is called inside OnDespawn can't be
    // handed this same object.
    pool.Available.push_back(instance);
    OnObjectReturn(prefab, instance);
    Log("Returned: {0} (available: {1})", prefab->name, pool.Available.size());
}

void PoolManager::ReturnAll(const Template* prefab) {
    Pool* pool = Find(prefab);
    if (!pool) return;
    // Works on a copy, because Return removes entries from InUse. Hooks may also destroy objects
    // further down the list, hence the check of each Ref.
    auto all = pool->InUse;
    for (auto& known : all) if (known) Return(prefab, known->gameObject);
}

// ---- pool sizes ----

void PoolManager::SetMaxSize(const Template* prefab, int maxSize) {
    if (!prefab) return;
    Pool& pool = GetOrCreatePool(prefab);
    // A negative size becomes 0, which means no limit. Lowering the limit to 2 with five waiting
    // destroys the three longest waiting at once; objects in use are left alone until they return.
    pool.MaxSize = std::max(maxSize, 0);
    if (pool.MaxSize > 0) TrimPool(pool, pool.MaxSize);
}

int PoolManager::GetMaxSize(const Template* prefab) const { Pool* p = Find(prefab); return p ? p->MaxSize : defaultMaxSize; }

void PoolManager::TrimPool(const Template* prefab, int targetSize) { if (Pool* p = Find(prefab)) TrimPool(*p, targetSize); }

void PoolManager::TrimPool(Pool& pool, int targetSize) {
    // A target of 0 empties the waiting list, while a negative one changes nothing.
    if (targetSize < 0) return;
    while (int(pool.Available.size()) > targetSize) {
        Destroy(pool.Available.front().get());
        pool.Available.erase(pool.Available.begin());
    }
}

// The objects run Awake now, so that their first use is fast. OnSpawn and OnObjectGet follow when they are taken out.
void PoolManager::Prewarm(const Template* prefab, int count) {
    if (!prefab || count <= 0) return;
    Pool& pool = GetOrCreatePool(prefab);
    // Only the free room is filled: with a limit of 10 and seven waiting, a request for five
    // creates three.
    if (pool.MaxSize > 0) count = std::min(count, pool.MaxSize - int(pool.Available.size()));
    for (int i = 0; i < count; i++) {
        GameObject* instance = Create(pool, {}, {}, pool.Root.get());
        if (!instance) break;
        // Create has already taken the snapshot if the object was active, so the state that is
        // kept is the one before this deactivation.
        instance->SetActive(false);
        instance->GetComponent<PooledInstance>()->_waiting = true;
        pool.Available.push_back(instance);
    }
    Log("Prewarmed {0} instances of: {1}", std::max(count, 0), prefab->name);
}

void PoolManager::Clear(const Template* prefab) {
    Pool* pool = Find(prefab);
    if (!pool) return;
    for (auto& waiting : pool->Available) Destroy(waiting.get());
    for (auto& used : pool->InUse) if (used) Destroy(used->gameObject);
    Destroy(pool->Root.get());
    _pools.erase(prefab);
    Log("Cleared pool: {0}", prefab->name);
}

// Starts from the first entry each time, because Clear erases the one it was given and an iterator
// to it would be invalid.
void PoolManager::ClearAll() {
    while (!_pools.empty()) Clear(_pools.begin()->first);
    Log("Cleared all pools");
}

// ---- questions ----

bool PoolManager::IsPooled(const GameObject* instance) const { return GetPrefab(instance); }
const Template* PoolManager::GetPrefab(const GameObject* instance) const {
    // The result is nullptr for a null instance, for an object without a PooledInstance, and for
    // one that a full pool has turned away.
    auto known = instance ? instance->GetComponent<PooledInstance>() : nullptr;
    return known && known->_pool ? known->_pool->prefab : nullptr;
}
// These questions don't create a pool: a prefab without one simply counts as 0.
int PoolManager::GetAvailableCount(const Template* prefab) const { Pool* p = Find(prefab); return p ? int(p->Available.size()) : 0; }
int PoolManager::GetInUseCount(const Template* prefab) const { Pool* p = Find(prefab); return p ? int(p->InUse.size()) : 0; }
int PoolManager::GetTotalCreated(const Template* prefab) const { Pool* p = Find(prefab); return p ? p->TotalCreated : 0; }
int PoolManager::GetPeakUsage(const Template* prefab) const { Pool* p = Find(prefab); return p ? p->PeakUsage : 0; }

PoolManager::PoolStats PoolManager::GetStats() const {
    PoolStats s{.TotalPools = int(_pools.size())};
    for (auto& [prefab, pool] : _pools) {
        s.TotalAvailable += int(pool->Available.size());
        s.TotalInUse += int(pool->InUse.size());
        // Destroyed objects stay in this sum, so it can exceed the available and used ones
        // together. Clearing a pool takes its share away.
        s.TotalCreated += pool->TotalCreated;
    }
    return s;
}

std::string PoolManager::PoolStats::Text() const {
    return Format("Pools: {0}, Available: {1}, InUse: {2}, Created: {3}", TotalPools, TotalAvailable, TotalInUse, TotalCreated);
}

void PoolManager::Describe(Fields& f) { FIELDS(enableLogs, defaultMaxSize); }
COMPONENT(PoolManager)
COMPONENT(PooledInstance)
