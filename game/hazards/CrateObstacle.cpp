#include "game/hazards/CrateObstacle.h"
#include "engine/physics/collider.h"
#include "game/camera/CameraShake.h"
#include "game/core/IPlayerController.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"

namespace {
constexpr float RattleTime = 0.6f;                        // seconds
constexpr int Rocks = 5;                                  // from one lower edge to the other, each faster than the last one
constexpr float RockAngle = 20;                           // degrees
constexpr float HopHeight = 0.55f, HopPart = 0.65f;       // HopHeight is in units, HopPart a part of the time
}

void CrateObstacle::OnPlayerHit(GameObject* player) {
    auto* p = ControllerOf(player);
    if (!p) return;
    if (p->IsDashing() || p->IsDownDashing()) {
        OnDashedInto(*p);
        return DashDestroy();
    }
    PlaySfx(rattleSfx.get());
    PlayEffect(rattleParticlesPrefab.get(), gameObject->Position());
    const bool isOnTop = gameObject->Position().y > player->Position().y;   // it lies on other crates
    if (face && !_rattling) _rattling = StartRoutine(Rattle(isOnTop ? HopHeight : 0));
}

// Only its picture moves: the lower edge on which it rocks stays on its place.
Routine CrateObstacle::Rattle(float hopHeight) {
    const Vec3 rest = face->LocalPosition();
    const Vec2 half = GetComponent<BoxCollider>()->size / 2;
    auto step = [&](float t) {
        const float angle = RockAngle * (1 - t) * (1 - t) * std::sin(Pi * Rocks * t * (0.65f + 0.35f * t)), lean = std::sin(angle * DegToRad);
        const float flown = std::min(t / HopPart, 1.f), height = 4 * hopHeight * flown * (1 - flown);
        face->SetLocalRotation(Quat::Angle(-angle));      // first the way the player runs
        face->SetLocalPosition(rest + Vec3{half.y * lean, half.x * std::abs(lean) + height});
    };
    co_await TweenSteps(RattleTime, step, false);
}

void CrateObstacle::DashDestroy() {
    PlayEffect(destroyParticlesPrefab.get(), gameObject->Position());
    PlaySfx(dashDestroySfx.get());
    if (shakeOnDestroy) ShakeCamera(ShakeChannel::Hit, destroyShakeIntensity, destroyShakeDuration, destroyShakeFrequency);
    Destroy(gameObject);
}

void CrateBonusObstacle::DashDestroy() {
    ItemBurstSpawner::SpawnLoot(lootConfig.get(), gameObject->Position(), lootCountMultiplier);
    CrateObstacle::DashDestroy();
}

void CrateBonusObstacle::OnTriggerStay(Collider& other) {
    auto* player = TouchingController(other);
    if (player && player->IsDashing()) HandleTriggerEnter2D(other);
}

void CrateTrapObstacle::OnDashedInto(IPlayerController& player) { player.OnHit("crate_trap"); }

void CrateObstacle::Describe(Fields& f) {
    FIELDS(face, dashDestroySfx, rattleSfx, destroyParticlesPrefab, rattleParticlesPrefab,
           shakeOnDestroy, destroyShakeIntensity, destroyShakeDuration, destroyShakeFrequency);
}
void CrateBonusObstacle::Describe(Fields& f) {
    CrateObstacle::Describe(f);
    FIELDS(lootConfig, lootCountMultiplier);
}
COMPONENT(CrateBonusObstacle)
COMPONENT(CrateTrapObstacle)
