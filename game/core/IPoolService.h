// Takes objects out of pools and puts them back. See PoolManager.
#pragma once
#include "engine/scene/object.h"

class IPoolService {
public:
    virtual ~IPoolService() = default;
    virtual GameObject* Get(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent = nullptr) = 0;
    GameObject* Get(const Template* prefab, Vec3 position, GameObject* parent = nullptr) { return Get(prefab, position, Quat(), parent); }
    GameObject* Get(const Template* prefab, GameObject* parent = nullptr) { return Get(prefab, Vec3(), Quat(), parent); }
    virtual void Return(GameObject* instance) = 0;
    virtual void Return(const Template* prefab, GameObject* instance) = 0;
    virtual void SetMaxSize(const Template* prefab, int maxSize) = 0;
    virtual int GetMaxSize(const Template* prefab) const = 0;
    virtual void Prewarm(const Template* prefab, int count) = 0;
    virtual int GetAvailableCount(const Template* prefab) const = 0;
    virtual int GetInUseCount(const Template* prefab) const = 0;
    virtual bool IsPooled(const GameObject* instance) const = 0;
    virtual const Template* GetPrefab(const GameObject* instance) const = 0;
    virtual void Clear(const Template* prefab) = 0;
    virtual void ClearAll() = 0;
    virtual void ReturnAll(const Template* prefab) = 0;
};
