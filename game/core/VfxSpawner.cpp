#include "game/core/VfxSpawner.h"
#include "engine/draw/particles.h"
#include "game/core/IRun.h"
#include "game/core/PoolExtensions.h"

namespace {
constexpr float ParticleMargin = 0.2f;                    // seconds
constexpr float UsualRemainingLifetime = 0.5f, UsualParticleDuration = 4;   // used for effects that don't say how long they take

template <class Time> float Longest(const GameObject* instance, Time seconds, float fallback) {
    float longest = 0;
    ForEachInChildren<ParticleSystem>(*instance, [&](auto& s) { if (s.emission && s.maxParticles > 0) longest = std::max(longest, seconds(s)); });
    return longest > 0 ? longest + ParticleMargin : fallback;
}

GameObject* Play(GameObject* instance) {
    if (instance) ForEachInChildren<ParticleSystem>(*instance, [](auto& s) { s.Play(false); });
    return instance;
}

GameObject* PlayAndReturn(GameObject* instance) {
    if (!Play(instance)) return nullptr;
    auto untilGone = [](const ParticleSystem& s) { return s.startDelay.max + s.duration + s.lifetime.max; };
    DespawnPooled(instance, Longest(instance, untilGone, UsualParticleDuration));
    return instance;
}
}

GameObject* PlayEffect(const Template* source, Vec3 place) { return PlayAndReturn(SpawnPooled(source, place)); }

GameObject* PlayEffect(const Template* source, Vec3 place, float duration) {
    GameObject* instance = Play(SpawnPooled(source, place));
    if (instance && duration > 0) DespawnPooled(instance, duration);
    return instance;
}

GameObject* PlayEffect(const Template* source, GameObject* carrier, float size) {
    GameObject* instance = VfxSpawner::Spawn(source, carrier);
    if (instance) instance->SetLocalScale(instance->LocalScale() * Vec3{size, size, 1});
    return PlayAndReturn(instance);
}

bool VfxSpawner::CanPlay() { return !IRun::Current() || !IRun::Current()->IsEdited; }

GameObject* VfxSpawner::Spawn(const Template* source, GameObject* parent) {
    return parent ? SpawnPooled(source, parent->Position(), parent->Rotation(), parent) : SpawnPooled(source);
}

void VfxSpawner::Return(GameObject* instance) { DespawnPooled(instance); }

void VfxSpawner::StopLoopedVfx(GameObject* instance) {
    if (!instance || !instance->ActiveInHierarchy()) return;   // one that was played may be back in its pool
    if (!instance->GetComponentInChildren<ParticleSystem>()) return Return(instance);
    ForEachInChildren<ParticleSystem>(*instance, [](auto& s) { s.Stop(false); });
    DespawnPooled(instance, Longest(instance, [](const ParticleSystem& s) { return s.lifetime.max; }, UsualRemainingLifetime));
}
