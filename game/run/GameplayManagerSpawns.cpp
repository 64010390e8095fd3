// The player's object: spawned, registered, moved, hidden and shown.
#include "engine/draw/renderer.h"
#include "engine/physics/physics.h"
#include "game/camera/CameraManager.h"
#include "game/core/Logger.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/LevelSegment.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerController.h"
#include "game/player/PlayerPhysicsConfigSO.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"

namespace {
constexpr float GroundProbeHeight = 20, GroundProbeDistance = 50;   // from above the segment's start, downwards
}

void GameplayManager::SpawnPlayer() {
    Vec3 place(PlayerTargetX, FindFirstSegmentGroundY(PlayerTargetX) + SpawnHeight());
    GameObject* object = Instantiate(config->playerPrefab.get(), place);
    auto* player = object->GetComponent<IPlayerController>();
    if (!player) return Logger::LogError("GameplayManager: Spawned player prefab missing PlayerController component!");

    RegisterPlayer(player);
    if (auto* camera = CameraManager::Instance.get()) camera->SetFollowTarget(object, true);
}

void GameplayManager::RegisterPlayer(IPlayerController* player) {
    if (_player) _player->OnJumpCoin.Remove(this, &GameplayManager::HandleJumpCoin);
    _player = player;
    if (_player) _player->OnJumpCoin.Add(this, &GameplayManager::HandleJumpCoin);
}

void GameplayManager::TeleportPlayer(Vec3 place, bool giveInvincibility, float invincibilityDuration, bool zeroVelocity) {
    if (!_player) return;
    if (Body* body = _player->FindComponent<Body>()) body->SetPosition(place.xy());
    else _player->SceneObject()->SetPosition(place);
    if (zeroVelocity) _player->ForceIdle();
    if (giveInvincibility) _player->SetInvincible(invincibilityDuration);
}

void GameplayManager::SetPlayerPresent(bool present) {
    if (!_player) return;
    _player->FindComponent<PlayerController>()->SetEnabled(present);
    for (Renderer* renderer : _player->FindComponentsInChildren<Renderer>(true)) renderer->SetEnabled(present);
    if (auto* effects = _player->FindComponent<PlayerVfxController>(); effects && present) effects->DissolveIn();
}

// Every jump earns a coin while the modifier for it is active.
void GameplayManager::HandleJumpCoin() { AddLocalCoins(RoundHalfEven(GameplayModifierManager::CoinMultiplier())); }

float GameplayManager::SpawnHeight() const { return _playerPhysics ? _playerPhysics->spawnYOffset : PlayerPhysicsConfigSO().spawnYOffset; }

float GameplayManager::FindFirstSegmentGroundY(float x) {
    if (levelGenerator) {
        levelGenerator->ForceForwardCoverage();
        if (auto* segment = levelGenerator->GetSegmentForPosition({x, 0})) {
            Vec2 above{x, segment->GetStartPosition().y + GroundProbeHeight};
            auto ground = Raycast(above, {0, -1}, GroundProbeDistance, LayerMask{"Ground", "Platform"});
            return ground ? ground->point.y : segment->GetYAtX(x);
        }
    }
    return Tuning().levelGeneratorConfig ? Tuning().levelGeneratorConfig->spawnYOffset : 0;
}
