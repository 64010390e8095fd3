#include "game/run/SpawnManager.h"
#include "engine/base/time.h"
#include "engine/scene/assets.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/level/SpawnPointSO.h"

COMPONENT(SpawnManager)

void SpawnManager::Describe(Fields& f) { SHOW(_initialized, _runStartTime); }

void SpawnManager::Initialize() {
    if (_initialized) return Logger::LogWarning("[SpawnManager] Already initialized.", Tags::Pool);
    _initialized = true;
    _runStartTime = float(Time::time);
    Logger::LogInfo("[SpawnManager] Initialized.", Tags::Pool);
}

bool SpawnManager::CanSpawn(const SpawnOption& option) const {
    std::string name = option.prefab ? option.prefab->name : "null";
    bool valid = option.IsValid();
    if (valid) Logger::LogInfo("[SpawnManager] CanSpawn: prefab " + name + " allowed.", Tags::Pool);
    else Logger::LogWarning("[SpawnManager] IsValid == false for " + name, Tags::Pool);
    return valid;
}

void SpawnManager::RegisterSpawn(const Template* source) {
    if (!source) return;
    Logger::LogInfo("[SpawnManager] RegisterSpawn: " + source->name, Tags::Pool);
    int count = ++_activeCount[source];
    Note(Tags::Pool, "[SpawnManager] Active count for {0}: {1}", source->name, count);
}

void SpawnManager::RegisterDespawn(const Template* source) {
    std::string name = source ? source->name : "null";
    auto found = _activeCount.find(source);
    if (found == _activeCount.end()) return Logger::LogWarning("[SpawnManager] RegisterDespawn: " + name + " not tracked in prefabActiveCount.", Tags::Pool);
    found->second = std::max(0, found->second - 1);
    Note(Tags::Pool, "[SpawnManager] RegisterDespawn: {0}, active count: {1}", name, found->second);
}

int SpawnManager::GetActiveCount(const Template* source) const {
    auto found = _activeCount.find(source);
    int count = found == _activeCount.end() ? 0 : found->second;
    Note(Tags::Pool, "[SpawnManager] GetActiveCount: {0} = {1}", source ? source->name : "null", count);
    return count;
}

void SpawnManager::ResetRun() {
    Logger::LogInfo("[SpawnManager] ResetRun: clearing all state.", Tags::Pool);
    _activeCount.clear();
    _runStartTime = float(Time::time);
}
