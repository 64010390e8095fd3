#include "game/player/VfxSpawner.h"
#include "engine/draw/particles.h"
#include "game/core/Logger.h"
#include "game/player/IPlayerVfxHandler.h"

namespace {
constexpr float ParticleMargin = 0.2f;                    // seconds
constexpr float UsualRemainingLifetime = 0.5f, UsualParticleDuration = 4;   // of effects that don't say how long they take

Routine ReturnAfter(Ref<GameObject> instance, VfxSpawner::Pool pool, float seconds) {
    co_await Seconds{seconds};
    VfxSpawner::Return(instance.get(), pool);
}

const std::vector<ParticleSystem*>& SystemsOf(const GameObject* instance) {   // until the next call
    static std::vector<ParticleSystem*> systems;
    systems.clear();
    if (instance) instance->GetComponentsInChildren(systems);
    return systems;
}

template <class Time> float Longest(const GameObject* instance, Time seconds, float fallback) {
    float longest = 0;
    for (auto* s : SystemsOf(instance)) if (s->emission && s->maxParticles > 0) longest = std::max(longest, seconds(*s));
    return longest > 0 ? longest + ParticleMargin : fallback;
}
}

GameObject* VfxSpawner::Spawn(const Template* source, GameObject* parent, const Pool& pool, int maxPoolSize) {
    if (!source) return nullptr;
    if (!pool) return Instantiate(source, parent);
    if (maxPoolSize > 0) pool->SetMaxSize(source, maxPoolSize);
    GameObject* instance = pool->Get(source, parent);
    if (!instance) return nullptr;
    static std::vector<Renderer*> renderers;              // whoever hid the player may have hidden its effects with it
    renderers.clear();
    instance->GetComponentsInChildren(renderers, true);
    for (Renderer* r : renderers) r->SetEnabled(true);
    return instance;
}

void VfxSpawner::Return(GameObject* instance, const Pool& pool) {
    if (!instance) return;
    if (pool && instance->SourceTemplate()) pool->Return(instance->SourceTemplate(), instance);
    else Destroy(instance);
}

GameObject* VfxSpawner::SpawnWithAutoReturn(const Template* source, GameObject* parent, const Pool& pool, Component* runner, float seconds) {
    GameObject* instance = Spawn(source, parent, pool);
    if (instance && runner) runner->StartRoutine(ReturnAfter(instance, pool, seconds));
    return instance;
}

GameObject* VfxSpawner::PlayAround(const Template* source, const PlayerVfxContext& context, float size) {
    if (!source) return nullptr;
    GameObject* instance = Spawn(source, context.VfxParent.get(), context.Pool);
    if (!instance) { Logger::LogWarning("[VfxSpawner] Failed to spawn particle: " + source->name, Tags::Vfx); return nullptr; }
    instance->SetLocalPosition({});
    instance->SetLocalRotation({});
    instance->SetLocalScale({size, size, 1});
    PlayParticleAndReturn(instance, context.Pool, context.CoroutineRunner.get(), UsualParticleDuration);
    return instance;
}

void VfxSpawner::PlayParticleAndReturn(GameObject* instance, const Pool& pool, Component* runner, float fallbackSeconds) {
    if (!instance || !runner) return;
    for (auto* s : SystemsOf(instance)) s->Play(false);
    runner->StartRoutine(ReturnAfter(instance, pool, GetParticleDuration(instance, fallbackSeconds)));
}

GameObject* VfxSpawner::SpawnLooped(const Template* source, GameObject* parent, const Pool& pool) {
    GameObject* instance = Spawn(source, parent, pool);
    for (auto* s : SystemsOf(instance)) s->Play(false);
    return instance;
}

void VfxSpawner::StopEmitting(const GameObject* instance) { for (auto* s : SystemsOf(instance)) s->Stop(false); }

void VfxSpawner::StopLoopedVfx(GameObject* instance, const Pool& pool, Component* runner) {
    if (!instance || !runner) return;
    StopEmitting(instance);
    runner->StartRoutine(ReturnAfter(instance, pool, GetRemainingParticleLifetime(instance)));
}

float VfxSpawner::GetParticleDuration(const GameObject* instance, float fallback) {
    return Longest(instance, [](const ParticleSystem& s) { return s.startDelay.max + s.duration + s.lifetime.max; }, fallback);
}
float VfxSpawner::GetRemainingParticleLifetime(const GameObject* instance) {
    return Longest(instance, [](const ParticleSystem& s) { return s.lifetime.max; }, UsualRemainingLifetime);
}
