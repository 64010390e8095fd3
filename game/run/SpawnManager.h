// Counts the living objects of each template that were registered when they were spawned.
#pragma once
#include "engine/scene/component.h"
#include <unordered_map>

class Template;
struct SpawnOption;

class SpawnManager final : public Component {
public:
    void Initialize();
    bool CanSpawn(const SpawnOption& option) const;
    void RegisterSpawn(const Template* source);
    void RegisterDespawn(const Template* source);
    int GetActiveCount(const Template* source) const;
    void ResetRun();
    void Describe(Fields& f);
private:
    std::unordered_map<const Template*, int> _activeCount;           // templates live as long as the process
    float _runStartTime = 0;
    bool _initialized = false;
};
