// One pool of reusable objects per template: level segments, coins, projectiles and effects are taken out and put back.
// A reused object is put back into the state after its creation: see Snapshot. An item only has to reset what its Describe doesn't
// name.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "engine/scene/snapshot.h"
#include "game/core/IPoolService.h"
#include "game/core/IPoolable.h"
#include <unordered_map>

class PooledInstance;

class PoolManager : public Component, public IPoolService {
public:
    static inline Ref<PoolManager> Instance;

    using IPoolService::Get;
    GameObject* Get(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent = nullptr) override;
    void Return(GameObject* instance) override;
    void Return(const Template* prefab, GameObject* instance) override;
    void SetMaxSize(const Template* prefab, int maxSize) override;   // how many unused objects to keep; 0: no limit
    int GetMaxSize(const Template* prefab) const override;
    void Prewarm(const Template* prefab, int count) override;
    int GetAvailableCount(const Template* prefab) const override;
    int GetInUseCount(const Template* prefab) const override;
    bool IsPooled(const GameObject* instance) const override;
    const Template* GetPrefab(const GameObject* instance) const override;
    void Clear(const Template* prefab) override;          // also destroys the objects in use
    void ClearAll() override;
    void ReturnAll(const Template* prefab) override;

    int GetTotalCreated(const Template* prefab) const;
    int GetPeakUsage(const Template* prefab) const;
    int GetPoolCount(const Template* prefab) const { return GetAvailableCount(prefab); }
    void TrimPool(const Template* prefab, int targetSize);
    struct PoolStats {
        int TotalPools = 0, TotalAvailable = 0, TotalInUse = 0, TotalCreated = 0;
        std::string Text() const;
    };
    PoolStats GetStats() const;

    Event<const Template*> OnPoolCreated;
    Event<const Template*, GameObject*> OnObjectGet, OnObjectReturn;

    bool enableLogs = false;
    int defaultMaxSize = 100;

    void Awake() override;
    void Describe(Fields& f);

private:
    friend class PooledInstance;
    struct Pool : Thing {
        const Template* prefab = nullptr;                 // templates live as long as the process
        std::vector<Ref<GameObject>> Available;           // the longest waiting first
        std::vector<Ref<PooledInstance>> InUse;           // a destroyed instance takes itself out
        Ref<GameObject> Root;                             // the parent of the unused objects
        int MaxSize = 0, TotalCreated = 0, PeakUsage = 0;
    };
    Pool* Find(const Template* prefab) const;
    Pool& GetOrCreatePool(const Template* prefab);
    GameObject* TakeWaiting(Pool& pool);
    GameObject* Create(Pool& pool, Vec3 position, const Quat& rotation, GameObject* parent);
    void TrimPool(Pool& pool, int targetSize);
    template <class... Args> void Log(const char* format, const Args&... args) const;

    std::unordered_map<const Template*, std::unique_ptr<Pool>> _pools;
};

// The manager's data on one of its objects. It is a component of that object, so it is destroyed with it.
class PooledInstance final : public Component {
public:
    void OnDestroy() override { SetInUse(false); }
private:
    friend class PoolManager;
    void SetInUse(bool inUse);
    Ref<PoolManager::Pool> _pool;
    std::optional<Snapshot> _created;                     // the state after the creation hooks, which only run once the object is active
    bool _inUse = false, _waiting = false;
};
