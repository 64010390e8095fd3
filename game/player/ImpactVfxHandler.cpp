#include "game/player/ImpactVfxHandler.h"
#include "engine/draw/particles.h"
#include "game/camera/CameraShake.h"
#include "game/core/IRun.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"

ASSET(ImpactVfxConfigSO)
void ImpactVfxConfigSO::Describe(Fields& f) {
    FIELDS(runDustPrefab, jumpPrefab, airJumpPrefab, hitPrefab, landPrefab, landSound, softLandingSpeed, hardLandingSpeed, softLandingSize, hardLandingSize,
           hitShakeIntensity, hitShakeDuration);
}

void ImpactVfxHandler::Initialize(const PlayerVfxContext& context) {
    _context = context;
    if (_feet) _context.VfxParent = _feet;
    if (!_config || !context.Player) return;
    context.Player->OnJump.Add(this, &ImpactVfxHandler::OnJump);
    context.Player->OnDoubleJump.Add(this, &ImpactVfxHandler::OnDoubleJump);
    context.Player->OnLand.Add(this, &ImpactVfxHandler::OnLand);
    if (auto* run = IRun::Current()) run->Events.OnLifeLost.Add(this, &ImpactVfxHandler::OnLifeLost);
    GameObject* dust = VfxSpawner::Spawn(_config->runDustPrefab.get(), _context.VfxParent.get());
    if (dust) _runDust = dust->GetComponentInChildren<ParticleSystem>();
}

void ImpactVfxHandler::Cleanup() { if (_runDust) VfxSpawner::Return(_runDust->gameObject); }

void ImpactVfxHandler::Update() {
    if (!_runDust) return;
    const IPlayerController& player = *_context.Player;
    const bool moves = ParticleSystem::worldMotion.x != 0 || player.IsRunOutActive();
    _runDust->emission = moves && player.IsGrounded() && player.State() == PlayerState::Running;
}

void ImpactVfxHandler::OnJump() { PlayEffect(_config->jumpPrefab.get(), _context.VfxParent.get()); }
void ImpactVfxHandler::OnDoubleJump() { PlayEffect(_config->airJumpPrefab.get(), _context.VfxParent.get()); }

void ImpactVfxHandler::OnLand() {
    const ImpactVfxConfigSO& c = *_config;
    float speed = _context.Player->FallSpeed();
    if (speed < c.softLandingSpeed) return;
    float size = Lerp(c.softLandingSize, c.hardLandingSize, InverseLerp(c.softLandingSpeed, c.hardLandingSpeed, speed));
    PlayEffect(c.landPrefab.get(), _context.VfxParent.get(), size);
    PlaySfx(c.landSound.get());
}

void ImpactVfxHandler::OnLifeLost() {
    PlayEffect(_config->hitPrefab.get(), _context.VfxParent.get());
    ShakeCamera(ShakeChannel::Hit, _config->hitShakeIntensity, _config->hitShakeDuration);
}
