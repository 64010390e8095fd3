#include "game/run/PlayerSpawner.h"
#include "engine/draw/renderer.h"
#include "engine/physics/physics.h"
#include "game/camera/CameraManager.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/LevelSegment.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerController.h"
#include "game/player/PlayerPhysicsConfigSO.h"
#include "game/player/PlayerVfxController.h"
#include "game/powerups/PowerUps.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/worldfx/TeleportVFXController.h"

namespace {
constexpr float StartProbeHeight = 20, StartProbeDistance = 50;   // from above the segment's start, downwards
}

void PlayerSpawner::ReadTemplate() {
    const Template* source = _run.Tuning().playerPrefab.get();
    const auto player = source ? source->Get<PlayerController>() : nullptr;
    if (player) _physics = player->PhysicsConfigAsset();
    _run.PlayerTargetX = _physics ? _physics->playerTargetX : 0;
}

void PlayerSpawner::Spawn() {
    const Template* source = _run.Tuning().playerPrefab.get();
    if (!source) return _run.ErrorHandler.ReportCriticalError("GameplayManager: Player prefab is not assigned in GameplayConfigSO!", "Brak prefaba gracza!");
    GameObject* object = Instantiate(source, PlaceOnGround());
    auto player = object->GetComponent<IPlayerController>();
    if (!player) return _run.ErrorHandler.ReportCriticalError("GameplayManager: Spawned player prefab missing PlayerController component!", "Brak PlayerController na graczu!");

    Register(player);
    if (auto* camera = CameraManager::Instance.get()) camera->SetFollowTarget(object, true);
}

void PlayerSpawner::Register(IPlayerController* player) {
    _heard.Clear();
    _player = player;
    if (_player) _heard.Add(_player->OnJumpCoin, this, &PlayerSpawner::HandleJumpCoin);
}

void PlayerSpawner::Teleport(Vec3 place, bool giveInvincibility, float invincibilityDuration, bool zeroVelocity) {
    if (!_player || _player->IsRunOutActive()) return;    // he is running out of the level
    if (auto* effect = _player->FindComponentInChildren<TeleportVFXController>()) effect->TeleportTo(place);
    if (Body* body = _player->FindComponent<Body>()) body->SetPosition(place.xy());
    else _player->SceneObject()->SetPosition(place);
    if (zeroVelocity) _player->ForceIdle();
    if (giveInvincibility) _player->SetInvincible(invincibilityDuration);
    _run.petSpawner.FollowPlayer();
}

void PlayerSpawner::SetPresent(bool present) {
    if (!_player) return;
    _player->FindComponent<PlayerController>()->SetEnabled(present);
    for (Renderer* renderer : _player->FindComponentsInChildren<Renderer>(true)) renderer->SetEnabled(present);
    if (auto* effects = _player->FindComponent<PlayerVfxController>()) {
        if (present) effects->DissolveIn();
        effects->SetMagnetActive(present && _player->IsMagnetEnabled());
    }
    if (present) ShieldPowerUpSO::Resume(_run);
    _run.petSpawner.SetPresent(present);
}

// Every jump earns a coin while the modifier for it is active.
void PlayerSpawner::HandleJumpCoin() {
    int coins = GameplayModifierManager::CoinsFor(1);
    auto arrive = [coins] { if (auto* run = IRun::Current()) run->AddLocalCoins(coins); };
    _run.FlyCoins(_player->SceneObject()->Position(), coins, nullptr, arrive);
}

Vec3 PlayerSpawner::PlaceOnGround() {
    float above = _physics ? _physics->spawnYOffset : PlayerPhysicsConfigSO().spawnYOffset;
    return {_run.PlayerTargetX, FindGroundY(_run.PlayerTargetX) + above};
}

float PlayerSpawner::FindGroundY(float x) {
    if (auto* generator = _run.levelGenerator.get()) {
        generator->ForceForwardCoverage();
        if (auto* segment = generator->GetSegmentForPosition({x, 0})) {
            Vec2 above{x, segment->GetStartPosition().y + StartProbeHeight};
            auto ground = Raycast(above, {0, -1}, StartProbeDistance, LayerMask{"Ground", "Platform"});
            return ground ? ground->point.y : segment->GetYAtX(x);
        }
    }
    return _run.Tuning().levelGeneratorConfig ? _run.Tuning().levelGeneratorConfig->spawnYOffset : 0;
}
