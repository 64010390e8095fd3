// What the player has put into the level. It can have a limited lifetime, warns before that ends, and then returns to its pool.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "game/core/IPoolable.h"

class PlaceableItemSO;
class SoundEventSO;

class PlaceableBase : public Component, public IPoolable {
public:
    Ref<PlaceableItemSO> itemConfig;                      // the item it was spawned for
    float lifetimeOverride = 0;                           // seconds of game time; 0: it stays
    Ref<GameObject> expirationWarningObject;              // a child, shown shortly before it expires
    float warningTime = 2;                                // the warning begins this many seconds before the end
    Ref<SoundEventSO> placeSound, expireSound;

    Event<PlaceableBase*> OnPlacedEvent, OnExpiredEvent, OnRemovedEvent;

    virtual void Initialize(PlaceableItemSO* config, bool placedByPlayer);
    virtual void Remove();

    const std::string& ItemId() const;                    // empty without an item
    bool WasPlacedByPlayer() const { return _wasPlacedByPlayer; }
    bool IsActive() const { return gameObject->ActiveInHierarchy(); }

    // ---- its lifetime ----
    bool HasLifetime() const { return _lifetime > 0; }
    float RemainingLifetime() const;                      // infinite without a lifetime
    float LifetimeProgress() const;                       // 0 to 1
    void ExtendLifetime(float additionalTime);
    void ResetLifetime();
    void SetLifetime(float lifetime);

    void SetPoolPrefab(const Template* prefab) override { _poolPrefab = prefab; }
    const Template* GetPoolPrefab() const { return _poolPrefab.get(); }
    void OnSpawn() override;
    void OnDespawn() override { Warn(false); }

    void Awake() override { Warn(false); }
    void Update() override;
    void OnDisable() override { Warn(false); }
    void Describe(Fields& f);

protected:
    virtual void OnPlaced() { OnPlacedEvent(this); }
    virtual void OnExpirationWarning() {}
    virtual void OnExpired() {}
    virtual void OnRemoved() {}

private:
    void Begin(bool placedByPlayer);
    void Warn(bool expiring);
    void ReturnToPool();

    Ref<const Template> _poolPrefab;                      // the template it was spawned from
    double _spawnTime = 0;                                // game time
    float _lifetime = 0;
    bool _isExpiring = false, _wasPlacedByPlayer = false;
};
