#include "game/pet/PetSpineAnimator.h"
#include "engine/scene/object.h"
#include "game/profile/PetVisualsSO.h"

static constexpr float SmallestScale = 0.0001f;
static const char* const IdleFallbacks[] = {"idle", "idle1", "idle2", "idle3"};

bool PetSpineAnimator::Initialize(GameObject* container, const PetData& pet, SkeletonData* other) {
    const PetVisualsSO* visuals = pet.Visuals();
    SkeletonData* data = other ? other : visuals ? visuals->skeletonData.get() : nullptr;
    if (!data) return false;
    static PetAnimationsSO usual;
    _animConfig = visuals && visuals->animations ? visuals->animations.get() : &usual;

    _renderer = container->GetComponentInChildren<SkeletonRenderer>(true);
    if (!_renderer) _renderer = (new GameObject("Spine", container))->AddComponent<SkeletonRenderer>();
    _renderer->data = data;
    _renderer->Rebuild();
    float scale = std::max(SmallestScale, pet.spineScaleWorld);
    _renderer->gameObject->SetLocalPosition({0, pet.spineYOffsetWorld});
    _renderer->gameObject->SetLocalScale({scale, scale, scale});
    _spine.skeleton = _renderer.get();
    SetMix(_animConfig->defaultMix);
    PlayRun();
    return true;
}

void PetSpineAnimator::SetMix(float seconds) { if (_spine && seconds > 0) _spine.skeleton->state.defaultMix = seconds; }

void PetSpineAnimator::PlayRun() { if (_spine) _spine.Play(_animConfig->run, true); }
void PetSpineAnimator::PlaySpecial() { if (_spine) _spine.Play(_animConfig->special); }
void PetSpineAnimator::PlayJumpDown() { if (_spine) _spine.Play(_animConfig->jumpDown, true); }
void PetSpineAnimator::PlayLanding() { if (_spine) _spine.PlayThen(_animConfig->jumpLand, _animConfig->run); }
void PetSpineAnimator::PlayJumpSequence() {
    if (_spine && !_spine.PlayThen(_animConfig->jumpStart, _animConfig->jumpUp)) PlayRun();
}

void PetSpineAnimator::PlayIdle() {
    if (!_spine || _spine.Play(_animConfig->GetNextIdle(_idleState), true)) return;
    for (const char* idle : IdleFallbacks) if (_spine.Play(idle, true)) return;
    _spine.Freeze();
}

bool PetSpineAnimator::IsRunning() const { return _spine && _spine.CurrentAnimation() == _animConfig->run; }

void PetSpineAnimator::KeepPace() {
    if (IsRunning()) _spine.Current()->timeScale = SpineAnimator::WorldPace(_animConfig->minRunTimeScale, _animConfig->maxRunTimeScale);
}
