#include "game/player/DashVfxHandler.h"
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "engine/physics/collider.h"
#include "engine/skeleton/player.h"
#include "engine/ui/canvas.h"
#include "game/camera/CameraShake.h"
#include "game/core/Logger.h"
#include "game/core/Pulse.h"
#include "game/core/TimeManager.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/level/LevelSegment.h"
#include "game/player/PlayerGhostTrail.h"
#include "game/profile/CharacterVisualsSO.h"

ASSET(DashVfxConfigSO)

static constexpr const char* SlowMotionFactor = "Dash";

void DashVfxConfigSO::Describe(Fields& f) {
    FIELDS(dashBurstPrefab, trailLoopPrefab, dashEndPrefab, dashSpineVfxPrefab, spineVfxOffset, attachSpineVfxToPlayer,
           dashSpineAnimationName, downDashSpineAnimationName, downDashLandSpineAnimationName, spineAnimationLoop,
           enableGhostTrail, ghostColors, enableScalePunch, punchScale, punchDuration, punchCurve, returnCurve,
           enableSpeedLines, speedLinesPrefab, speedLinesAlpha, enableTimeDilation, timeDilationScale, timeDilationDuration,
           enableCameraShake, shakeIntensity, shakeDuration, dashStartSound, dashEndSound,
           downDashPrefab, downDashLandOffset, landShakeIntensity, landShakeDuration, attachDownDashLandVfxToPlayer, slidePrefab, slideMinInterval);
}

DashVfxHandler::DashVfxHandler(const DashVfxConfigSO* config, PlayerGhostTrail* ghostTrail) : _config(config), _ghostTrail(ghostTrail) {}

void DashVfxHandler::Initialize(const PlayerVfxContext& context) {
    _context = context;
    _scaleTarget = context.View ? context.View->GetTransform() : context.VfxParent.get();
    if (_scaleTarget) _originalScale = _scaleTarget->LocalScale();
    if (_ghostTrail && !_ghostTrail->HasTarget() && _scaleTarget) _ghostTrail->SetTargetRenderer(_scaleTarget->GetComponentInChildren<SkeletonRenderer>(true));
    if (auto* visuals = CharacterAssetLoader::Current()) _characterOverride = visuals->dashVfxOverride;

    if (!_config) return;
    if (!context.Player) return Logger::LogWarning("[DashVfxHandler] Cannot subscribe events - player is null!", Tags::Vfx);
    IPlayerController& player = *context.Player;
    player.OnDashStarted.Add(this, &DashVfxHandler::OnDashStart);
    player.OnDashEnded.Add(this, &DashVfxHandler::OnDashEnd);
    player.OnDashUpdate.Add(this, &DashVfxHandler::OnDashUpdate);
    player.OnSlide.Add(this, &DashVfxHandler::OnSlide);
    player.OnEndSlide.Add(this, &DashVfxHandler::OnEndSlide);
    player.OnDownDash.Add(this, &DashVfxHandler::OnDownDash);
    player.OnLand.Add(this, &DashVfxHandler::OnLand);
    player.OnDownDashLanded.Add(this, &DashVfxHandler::OnDownDashLanded);
}

void DashVfxHandler::Cleanup() {
    _context.Stop(_punchRoutine);
    if (_scaleTarget) _scaleTarget->SetLocalScale(_originalScale);
    EndSlowMotion();
    for (Ref<GameObject>* effect : {&_trailLoop, &_speedLines}) VfxSpawner::Return(std::exchange(*effect, nullptr).get());
    TakeDownSpineVfx();
    if (!_ghostTrail) return;
    _ghostTrail->ResetGhostColors();
    _ghostTrail->IsActive = false;
}

// ---- dash ----

void DashVfxHandler::OnDashStart() {
    const DashVfxConfigSO& c = *_config;
    _isDashing = true;
    if (c.enableGhostTrail && _ghostTrail) {
        _ghostTrailWasActive = _ghostTrail->IsActive;
        _ghostTrail->SetGhostColors(c.ghostColors);
        _ghostTrail->IsActive = true;
    }
    PlayEffect(c.dashBurstPrefab.get(), _context.VfxParent.get());
    _trailLoop = VfxSpawner::Spawn(c.trailLoopPrefab.get(), _context.VfxParent.get());
    PlaySpineVfx(c.dashSpineAnimationName);
    if (c.enableScalePunch) Punch();
    if (c.enableSpeedLines) {
        _speedLines = VfxSpawner::Spawn(c.speedLinesPrefab.get(), _context.VfxParent.get());
        _speedLinesGroup = _speedLines ? _speedLines->GetComponent<CanvasGroup>() : nullptr;
        OnDashUpdate(0);
    }
    if (c.enableTimeDilation) StartSlowMotion();
    if (c.enableCameraShake) ShakeCamera(ShakeChannel::General, c.shakeIntensity, c.shakeDuration);
    PlaySfx(c.dashStartSound.get());
}

void DashVfxHandler::OnDashUpdate(float progress) {
    if (_isDashing && _speedLinesGroup) _speedLinesGroup->alpha = _config->speedLinesAlpha * (1 - std::min(progress * progress, 1.f));
}

void DashVfxHandler::OnDashEnd() {
    _isDashing = false;
    if (_ghostTrail) {
        _ghostTrail->ResetGhostColors();
        _ghostTrail->IsActive = _ghostTrailWasActive;
    }
    VfxSpawner::StopLoopedVfx(std::exchange(_trailLoop, nullptr).get());
    PlayEffect(_config->dashEndPrefab.get(), _context.VfxParent.get());
    VfxSpawner::Return(std::exchange(_speedLines, nullptr).get());
    if (!_config->spineAnimationLoop) TakeDownSpineVfx();
    PlaySfx(_config->dashEndSound.get());
}

// ---- slide and fast drop ----

static bool IsDue(double& lastTime, float interval) {
    if (Time::time - lastTime < interval) return false;
    lastTime = Time::time;
    return true;
}

void DashVfxHandler::OnSlide() {
    if (!_config->slidePrefab || !VfxSpawner::CanPlay() || !IsDue(_lastSlideTime, _config->slideMinInterval)) return;
    _slideSparks = PlayEffect(_config->slidePrefab.get(), _context.VfxParent.get());
    _dropShown = false;
}

// No sparks from feet that have left the ground.
void DashVfxHandler::OnEndSlide() { VfxSpawner::StopLoopedVfx(std::exchange(_slideSparks, nullptr).get()); }

void DashVfxHandler::OnDownDash() {
    if (_dropShown || !VfxSpawner::CanPlay() || !IsDue(_lastDropTime, _config->slideMinInterval)) return;
    _dropShown = true;
    PlayEffect(_config->downDashPrefab.get(), _context.VfxParent.get());
    PlaySpineVfx(_config->downDashSpineAnimationName);
}

void DashVfxHandler::OnLand() {
    if (std::exchange(_dropShown, false)) ShakeCamera(ShakeChannel::Hit, _config->landShakeIntensity, _config->landShakeDuration);
}

void DashVfxHandler::OnDownDashLanded(Collider* ground) {
    const std::string& animation = _config->downDashLandSpineAnimationName;
    Vec3 place = _context.Player->SceneObject()->Position();
    if (_config->attachDownDashLandVfxToPlayer) return PlaySpineVfx(animation, _context.VfxParent.get(), place + _config->downDashLandOffset);

    GameObject* parent = nullptr;                         // the piece of level that was hit, so that the effect scrolls with it
    if (ground) {
        place.y = ground->ClosestPoint(place.xy()).y;
        auto segment = ground->GetComponentInParent<LevelSegment>();
        parent = segment ? segment->gameObject : ground->gameObject->Parent() ? ground->gameObject->Parent() : ground->gameObject;
    }
    PlaySpineVfx(animation, parent, place + _config->downDashLandOffset);
}

// ---- their parts ----

void DashVfxHandler::Punch() {
    _context.Stop(_punchRoutine);
    if (!_scaleTarget || !_context.CoroutineRunner) return;
    const DashVfxConfigSO& c = *_config;
    _punchRoutine = _context.CoroutineRunner->StartRoutine(
        Pulse(_scaleTarget, _originalScale, _originalScale * c.punchScale, c.punchDuration, 1, AlongCurve{&c.punchCurve}, AlongCurve{&c.returnCurve}, PulseTime::Game));
}

// A dash during the slow motion of an earlier one restarts it.
void DashVfxHandler::StartSlowMotion() {
    EndSlowMotion();
    auto* time = TimeManager::Instance.get();
    if (!time || !_context.CoroutineRunner) return;
    time->SetTimeFactor(SlowMotionFactor, _config->timeDilationScale);
    _slowMotionRoutine = _context.CoroutineRunner->StartRoutine(SlowMotion(_config->timeDilationDuration));
}

Routine DashVfxHandler::SlowMotion(float realSeconds) {
    co_await RealSeconds{realSeconds};
    EndSlowMotion();
}

void DashVfxHandler::EndSlowMotion() {
    _context.Stop(_slowMotionRoutine);
    if (TimeManager::Instance) TimeManager::Instance->RemoveTimeFactor(SlowMotionFactor);
}

// ---- the skeletal effect ----

void DashVfxHandler::PlaySpineVfx(const std::string& animation) {
    GameObject* parent = _context.VfxParent.get();
    if (parent) PlaySpineVfx(animation, _config->attachSpineVfxToPlayer ? parent : nullptr, parent->Position() + _config->spineVfxOffset);
}

void DashVfxHandler::PlaySpineVfx(const std::string& animation, GameObject* parent, Vec3 worldPosition) {
    const Template* source = _config->dashSpineVfxPrefab.get();
    if (!source || animation.empty()) return;
    TakeDownSpineVfx();
    _spineVfx = VfxSpawner::Spawn(source, parent);
    if (!_spineVfx) return Logger::LogWarning("[DashVfxHandler] SpawnSpineVfx - failed to spawn instance", Tags::Vfx);
    _spineVfx->SetPosition(worldPosition);

    auto renderer = _spineVfx->GetComponentInChildren<SkeletonRenderer>(true);
    if (renderer && _characterOverride && _characterOverride->HasMaterialOverride()) renderer->material = _characterOverride->dashSpineMaterial;
    auto skeleton = _spineVfx->GetComponentInChildren<SkeletonPlayer>(true);
    if (skeleton) {
        skeleton->state.Clear();
        skeleton->skeleton.SetToSetupPose();
    }
    if (!skeleton || !skeleton->state.Play(0, animation, _config->spineAnimationLoop))
        return Logger::LogWarning("[DashVfxHandler] '" + source->name + "' has no animation '" + animation + "'", Tags::Vfx);
    if (!_config->spineAnimationLoop && _context.CoroutineRunner) _spineRoutine = _context.CoroutineRunner->StartRoutine(EndSpineVfx());
}

Routine DashVfxHandler::EndSpineVfx() {
    Ref<TrackEntry> entry = _spineVfx->GetComponentInChildren<SkeletonPlayer>(true)->state.Current(0);
    while (entry && !entry->IsComplete()) co_await NextFrame();
    TakeDownSpineVfx();
}

void DashVfxHandler::TakeDownSpineVfx() {
    _context.Stop(_spineRoutine);
    VfxSpawner::Return(std::exchange(_spineVfx, nullptr).get());
}
