#include "game/hazards/CrateObstacle.h"
#include "game/camera/CameraShake.h"
#include "game/core/IPlayerController.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"

void CrateObstacle::OnPlayerHit(GameObject* player) {
    auto* p = ControllerOf(player);
    if (!p || !(p->IsDashing() || p->IsDownDashing())) return;
    OnDashedInto(*p);
    DashDestroy();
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

void CrateTrapObstacle::OnDashedInto(IPlayerController& player) { player.OnHit("crate_trap"); }

void CrateObstacle::Describe(Fields& f) {
    FIELDS(dashDestroySfx, destroyParticlesPrefab, shakeOnDestroy, destroyShakeIntensity, destroyShakeDuration, destroyShakeFrequency);
}
void CrateBonusObstacle::Describe(Fields& f) {
    CrateObstacle::Describe(f);
    FIELDS(lootConfig, lootCountMultiplier);
}
COMPONENT(CrateBonusObstacle)
COMPONENT(CrateTrapObstacle)
