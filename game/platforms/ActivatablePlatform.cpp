#include "game/platforms/ActivatablePlatform.h"
#include "engine/draw/renderer.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"

template <class T> static void GatherUnlessGiven(const GameObject& platform, std::vector<Ref<T>>& parts) {
    if (!parts.empty()) return;
    std::vector<T*> all;
    platform.GetComponentsInChildren(all);
    parts.assign(all.begin(), all.end());
}

void ActivatablePlatform::Initialize() {
    MovingPlatformBase::Initialize();
    GatherUnlessGiven(*gameObject, renderers);
    GatherUnlessGiven(*gameObject, colliders);
    SetActiveState(isActive);
}

void ActivatablePlatform::SetActiveState(bool active) {
    for (auto& r : renderers) if (r) r->SetEnabled(active);
    for (auto& c : colliders) if (c) c->SetEnabled(active);
}

void ActivatablePlatform::Activate() {
    isActive = true;
    SetActiveState(true);
}

void PlatformActivator::OnTriggerEnter(Collider& other) {
    if (!platformToActivate || !TouchingPlayer(other)) return;
    platformToActivate->Activate();
    PlaySfx(sound.get());
    PlayEffect(effect.get(), gameObject->Position());
    gameObject->SetActive(false);
}

COMPONENT(ActivatablePlatform)
COMPONENT(PlatformActivator)
void ActivatablePlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(renderers, colliders, isActive);
}
void PlatformActivator::Describe(Fields& f) { FIELDS(platformToActivate, sound, effect); }
