// For components of pooled objects: called when their object is taken from the pool and returned. Either may be called twice in a row.
#pragma once

class Template;

class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void OnSpawn() {}
    virtual void OnDespawn() {}
    virtual void SetPoolPrefab(const Template*) {}        // passes the template for which it was taken out
};
