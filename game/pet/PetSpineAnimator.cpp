#include "game/pet/PetSpineAnimator.h"
#include "game/profile/PetVisualsSO.h"

static const char* const IdleFallbacks[] = {"idle", "idle1", "idle2", "idle3"};

bool PetSpineAnimator::Initialize(SkeletonPlayer* figure, const PetData& pet) {
    const EvolutionStage* stage = pet.ReachedStage();
    const PetVisualsSO *visuals = pet.Visuals(), *other = stage ? stage->LoadVisualsOverride() : nullptr;
    static PetAnimationsSO usual;
    _animConfig = visuals && visuals->animations ? visuals->animations.get() : &usual;
    figure->data = visuals ? visuals->skeletonData : nullptr;
    _stageSkin = stage ? stage->spineSkinOverride : "";
    if (other && other->skeletonData) {                   // the stage has its own skeleton
        figure->data = other->skeletonData;
        figure->skins.clear();                            // they belong to the pet's own skeleton
        if (other->animations) _animConfig = other->animations;
        _stageSkin.clear();
    }
    if (!figure->data) return false;
    figure->Rebuild();
    _spine.skeleton = figure;
    _spine.SetSkin(_stageSkin);
    figure->state.defaultMix = std::max(0.f, _animConfig->defaultMix);
    PlayRun();
    return true;
}

void PetSpineAnimator::SetSkin(const SkinData& skin) {
    if (!_spine || !_spine.skeleton->data->HasSkin(skin.SkinName())) return;
    _spine.skeleton->skeleton.SetSkins({skin.SkinName(), _stageSkin});
    _spine.skeleton->skeleton.SetSlotsToSetupPose();
    _spine.skeleton->Step(0);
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

TrackEntry* PetSpineAnimator::PlayCheer() { return _spine.Play("cheer"); }
TrackEntry* PetSpineAnimator::PlayNextIdle() { return _spine ? _spine.Play(_animConfig->GetNextIdle(_idleState)) : nullptr; }

bool PetSpineAnimator::IsRunning() const { return _spine && _spine.CurrentAnimation() == _animConfig->run; }

void PetSpineAnimator::KeepPace() {
    if (IsRunning()) _spine.Current()->timeScale = SpineAnimator::WorldPace(_animConfig->minRunTimeScale, _animConfig->maxRunTimeScale);
}
