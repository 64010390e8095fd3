// Takes effects out of their pool, plays them, and gives them back when they are over. Without a pool they are created and destroyed.
#pragma once
#include "engine/scene/object.h"
#include "game/player/VfxPool.h"

struct PlayerVfxContext;

struct VfxSpawner {
    using Pool = std::shared_ptr<IVfxPool>;               // may be empty

    static GameObject* Spawn(const Template* source, GameObject* parent, const Pool& pool, int maxPoolSize = 0);   // nullptr without a template
    static void Return(GameObject* instance, const Pool& pool);
    static GameObject* SpawnWithAutoReturn(const Template* source, GameObject* parent, const Pool& pool, Component* runner, float seconds);

    static GameObject* PlayAround(const Template* source, const PlayerVfxContext& context, float size = 1);   // once
    static void PlayParticleAndReturn(GameObject* instance, const Pool& pool, Component* runner, float fallbackSeconds);
    static GameObject* SpawnLooped(const Template* source, GameObject* parent, const Pool& pool);
    static void StopLoopedVfx(GameObject* instance, const Pool& pool, Component* runner);
    static void StopEmitting(const GameObject* instance); // what flies, flies on

    // Seconds until the last particle is gone: after playing it from the start, and after stopping it.
    static float GetParticleDuration(const GameObject* instance, float fallback);
    static float GetRemainingParticleLifetime(const GameObject* instance);
};
