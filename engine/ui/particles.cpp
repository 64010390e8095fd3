#include "engine/ui/particles.h"

COMPONENT(ParticleGraphic)

void ParticleGraphic::AddMissing() {
    auto& systems = ComponentTypeOf<ParticleSystem>().live;
    for (size_t i = 0; i < systems.size(); i++) {
        if (!systems[i] || !systems[i]->Alive()) continue;
        GameObject* o = systems[i]->gameObject;           // effects made in code often have no RectTransform yet
        bool onCanvas = RectTransform::Of(o) || (o->Parent() && RectTransform::Of(o->Parent()));
        static_cast<ParticleSystem*>(systems[i])->onCanvas = onCanvas;
        if (!onCanvas || o->GetComponent<ParticleGraphic>()) continue;
        Vec3 place = o->Position();                       // a new RectTransform changes what its local position is relative to
        RectTransform::Need(o);
        o->SetPosition(place);
        o->AddComponent<ParticleGraphic>();
    }
}

void ParticleGraphic::Build(FlatMesh& mesh, const PixelGrid&) {
    auto system = GetComponent<ParticleSystem>();
    if (!system) return;
    material = system->material;
    if (!(block == system->block)) block = system->block;
    system->Build(mesh);
}
