#include "game/player/PlayerPowerUpHandler.h"
#include "game/core/IRun.h"
#include "game/core/layers.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/IMagnetizable.h"

// The UltraMagnetic modifier also pulls what was never meant to be pulled, slowly. Dangers only follow the player once he has passed
// them, and keep their distance: pulled from ahead, they would catch him in the jump over them.
static constexpr float UltraMagnetRadius = 5, UltraMagnetForce = 15, UltraMagnetDrag = 0.3f;
static constexpr float DangerDistance = 1;                // units behind the middle of the player
static constexpr float ShieldWarning = 2;                 // seconds before it bursts, as with the bubble of a protected start

void PlayerPowerUpHandler::OnUpdate(float dt) {
    PullWithMagnet(dt);
    RunDownShield(dt);
}

// ---- magnet ----

void PlayerPowerUpHandler::PullWithMagnet(float dt) {
    const auto* run = IRun::Current();
    const bool ultra = GameplayModifierManager::Active(GameplayModifierType::UltraMagnetic) && (!run || run->AllowsPlayerInput());   // not the treasure at a world's end
    if (!_magnetEnabled && !ultra) return;

    Vec3 center = _context.Controller->GetBodyCenter();
    float radius = _magnetRadius, force = _magnetForce;
    LayerMask layers = _magnetLayerMask;
    if (ultra && _magnetEnabled) layers.bits |= DangerousLayers().bits;
    else if (ultra) {
        radius = UltraMagnetRadius;
        force = UltraMagnetForce;
        layers.bits = ~LayerMask{"Ground", "Platform", "Player"}.bits;   // the world and the player stay where they are
    }

    if (!_magnetTarget) _magnetTarget = new GameObject("MagnetTarget", _context.Controller->SceneObject());
    _magnetTarget->SetPosition(center);

    int count = OverlapCircle(center.xy(), radius, layers, _magnetHits, Triggers::Include);
    for (int i = 0; i < count; i++) {
        Ref<Collider> hit = std::exchange(_magnetHits[size_t(i)], nullptr);
        if (!hit) continue;                               // destroyed when an earlier one was pulled
        GameObject* object = hit->gameObject;
        if (auto pulled = object->GetComponent<IMagnetizable>()) pulled->StartMagnet(_magnetTarget.get(), force);
        else if (ultra && (!DangerousLayers().Has(object->layer) || hit->WorldBounds().max.x < center.x - DangerDistance))
            object->SetPosition(object->Position() + Normalized(center - object->Position()) * (force * UltraMagnetDrag * dt));
    }
}

void PlayerPowerUpHandler::EnableMagnet(bool enabled) {
    bool wasEnabled = std::exchange(_magnetEnabled, enabled);
    _context.Controller->OnMagnetToggled(enabled);
    if (wasEnabled && !enabled) OnGlobalMagnetDisabled();
}

void PlayerPowerUpHandler::ApplyMagnetSettings(float radius, float force, LayerMask layers, float yOffset) {
    _magnetRadius = std::max(0.f, radius);
    _magnetForce = force;
    _magnetLayerMask = layers;
    _magnetYOffset = yOffset;
}

void PlayerPowerUpHandler::Cleanup() {
    if (std::exchange(_magnetEnabled, false)) OnGlobalMagnetDisabled();
}

// ---- shield ----

void PlayerPowerUpHandler::EnableShield(bool enabled, float duration) {
    _shieldEnabled = enabled;
    _shieldWarns = false;
    _shieldTimer = enabled ? std::max(0.f, duration) : 0;
    if (_context.VfxController && !_context.Controller->IsInvincible()) _context.VfxController->StopInvincibilityBlink();
    _context.Controller->OnShieldToggled(enabled);
}

void PlayerPowerUpHandler::RunDownShield(float dt) {
    auto* run = IRun::Current();
    if (!IsShieldEnabled() || !run || !run->AllowsPlayerInput()) return;   // it lasts as long as its power-up, which only counts time in play
    _shieldTimer -= dt;
    const bool warns = _shieldTimer <= ShieldWarning && !_context.Controller->IsInvincible();   // else he blinks already, until that protection ends
    if (warns && !_shieldWarns && _context.VfxController) _context.VfxController->StartInvincibilityBlink(_shieldTimer);
    _shieldWarns = warns;
    if (_shieldTimer > 0) return;
    EnableShield(false, 0);
    _context.Controller->OnShieldBreak();
}
