#include "game/core/effects.h"
#include "engine/draw/particles.h"

void PlayParticlesOnce(const Template* source, Vec3 position) {
    if (!source) return;
    GameObject* effect = Instantiate(source, position);
    auto particles = effect->GetComponent<ParticleSystem>();
    if (particles && !particles->loop) Destroy(effect, particles->duration + particles->lifetime.max + 0.25f);
}
