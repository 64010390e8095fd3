#include "game/player/VfxPool.h"
#include "game/core/IPoolService.h"
#include "game/core/PoolExtensions.h"

std::shared_ptr<IVfxPool> FindVfxPool() {
    IPoolService* pool = GetPoolService();
    return pool ? std::make_shared<VfxPoolAdapter>(pool) : nullptr;
}

GameObject* VfxPoolAdapter::Get(const Template* source, GameObject* parent) {
    if (!_pool || !source) return nullptr;
    return parent ? _pool->Get(source, parent->Position(), parent->Rotation(), parent) : _pool->Get(source);
}
void VfxPoolAdapter::Return(const Template* source, GameObject* instance) {
    if (_pool) _pool->Return(source, instance);
}
void VfxPoolAdapter::SetMaxSize(const Template* source, int size) {
    if (_pool) _pool->SetMaxSize(source, size);
}
