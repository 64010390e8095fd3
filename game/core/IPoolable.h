// For components of pooled objects: told when their object is taken out and put back. Either may come twice.
#pragma once

class Template;

class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void OnSpawn() = 0;
    virtual void OnDespawn() = 0;
    virtual void SetPoolPrefab(const Template*) {}        // the template it was taken out for
};
