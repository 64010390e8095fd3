#include "game/pet/PetView.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/level/LevelGenerator.h"
#include "game/pet/PetFollower.h"
#include "game/profile/PetVisualsSO.h"

namespace {
constexpr double JumpUpPhaseLockDuration = 0.15;          // seconds
constexpr float SmallestScale = 0.0001f;
constexpr float FallStep = 0.01f;                         // units in a frame
constexpr const char* SortingLayerForPet = "Player";
constexpr const char* SpineContainerName = "SpineContainer";
}

COMPONENT(PetView)
void PetView::Describe(Fields& f) {
    FIELDS(spineContainer);
    SHOW(_isJumping, _specialLock);
}

void PetView::Awake() {
    if (!spineContainer) spineContainer = gameObject->FindChild(SpineContainerName);
    if (!spineContainer) spineContainer = new GameObject(SpineContainerName, gameObject);
}

void PetView::OnDestroy() { if (_vfxInstance) Destroy(_vfxInstance.get()); }

void PetView::Init(PetData* petData, PetFollower* follower, const PetConfigSO* config) {
    _petData = petData;
    _initialized = false;
    SetFollower(follower);
    const PetVisualsSO* visuals = PetAssetLoader::Load(petData);
    if (!visuals) return;
    if (_vfxInstance) Destroy(_vfxInstance.get());        // it belongs to the pet before this one
    if (visuals->vfxPrefab) _vfxInstance = Instantiate(visuals->vfxPrefab.get(), gameObject);
    _figure = spineContainer->GetComponentInChildren<SkeletonRenderer>(true);
    if (!_figure) _figure = (new GameObject("Spine", spineContainer.get()))->AddComponent<SkeletonRenderer>();
    const float scale = std::max(SmallestScale, petData->spineScaleWorld);
    _figure->gameObject->SetLocalPosition({0, petData->spineYOffsetWorld});
    _figure->gameObject->SetLocalScale({scale, scale, scale});
    _spineAnimator.Initialize(_figure.get(), *petData);
    SetConfig(config);

    std::vector<Renderer*> renderers;
    spineContainer->GetComponentsInChildren(renderers, true);
    for (Renderer* renderer : renderers) renderer->sortingLayer = SortingLayerForPet;
    gameObject->SetLayerRecursively(LayerIndex("Player"));
    _initialized = true;
}

Sprite* PetView::GetEvolutionIcon() const { return _petData ? _petData->CurrentIcon() : nullptr; }

bool PetView::IsGrounded() const { return !_follower || _follower->IsGrounded(); }

void PetView::SetFollower(PetFollower* follower) {
    _heard.Clear();
    _follower = follower;
    if (!follower) return;
    _heard.Add(follower->OnPetJump, this, &PetView::HandlePetJump);
    _heard.Add(follower->OnPetLand, this, &PetView::HandlePetLand);
}

void PetView::SetConfig(const PetConfigSO* config) { if (config) _spineAnimator.SetMix(config->defaultMix); }
void PetView::SetSkin(const SkinData* skin) { if (skin) _spineAnimator.SetSkin(*skin); }

// ---- every frame ----

void PetView::Update() {
    if (!_spineAnimator.IsReady()) return;
    _inWorld.Step(*_figure, spineContainer->Position());

    bool stands = StandsStill();
    if (stands != std::exchange(_playerIdleTracked, stands)) { if (stands) PlayIdle(); else PlayRun(); }
    else if (stands && _spineAnimator.IsRunning()) PlayIdle();   // a landing or a special has ended in the meantime
    if (stands) return;
    _spineAnimator.KeepPace();
    if (_isJumping && !_specialLock) FollowJump();
}

static bool RunsOut() {                                   // out of the view, with the player
    const IRun* run = IRun::Current();
    return run && run->GetPlayer() && run->GetPlayer()->IsRunOutActive();
}

bool PetView::StandsStill() const {
    IRun* run = IRun::Current();
    if (!run) return _playerIdleTracked;
    if (RunsOut()) return false;
    if (run->State == GameplayState::Outro || run->State == GameplayState::LevelComplete) return true;
    return run->State == GameplayState::Playing && LevelGenerator::Instance && LevelGenerator::Instance->IsScrollFrozen();
}

void PetView::FollowJump() {
    float y = gameObject->Position().y, risen = y - std::exchange(_lastY, y);
    if (Time::time < _jumpUpPhaseLockUntil) return;
    if (RunsOut() && !_follower->IsAbovePlayer()) return HandlePetLand();   // he was put on the ground for that, which is no landing
    if (!_isInJumpUpPhase || risen > -FallStep) return;
    _isInJumpUpPhase = false;
    _spineAnimator.PlayJumpDown();
}

void PetView::HandlePetJump() {
    if (_specialLock) return;
    _isJumping = _isInJumpUpPhase = true;
    _lastY = gameObject->Position().y;
    _jumpUpPhaseLockUntil = Time::time + JumpUpPhaseLockDuration;
    PlayJump();
}

void PetView::HandlePetLand() {
    if (_specialLock) return;
    _isJumping = _isInJumpUpPhase = false;
    _spineAnimator.PlayLanding();
}

// A jump that was interrupted by the special doesn't go on after it.
void PetView::SetSpecialLock(bool enabled) {
    _specialLock = enabled;
    if (!enabled) _isJumping = _isInJumpUpPhase = false;
}
