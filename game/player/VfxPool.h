// Where the character's effects come from, so that they work with whatever pool stands behind them, and without.
#pragma once
#include "engine/base/ref.h"
#include <memory>

class GameObject;
class IPoolService;
class Template;

class IVfxPool {
public:
    virtual ~IVfxPool() = default;
    virtual GameObject* Get(const Template* source, GameObject* parent) = 0;      // at the parent's place, or nullptr
    virtual void Return(const Template* source, GameObject* instance) = 0;
    virtual void SetMaxSize(const Template* source, int size) = 0;
};

// Over the registered pool service, or the manager itself. Nullptr when there is neither.
std::shared_ptr<IVfxPool> FindVfxPool();

class VfxPoolAdapter final : public IVfxPool {
public:
    explicit VfxPoolAdapter(Ref<IPoolService> pool) : _pool(pool) {}
    GameObject* Get(const Template* source, GameObject* parent) override;
    void Return(const Template* source, GameObject* instance) override;
    void SetMaxSize(const Template* source, int size) override;
private:
    Ref<IPoolService> _pool;
};
