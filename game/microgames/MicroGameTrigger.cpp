#include "game/microgames/MicroGameTrigger.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/ViewEdges.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/microgames/MicroGameManager.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"
#include "game/platforms/TeleportPlatform.h"
#include "game/run/GameplayManager.h"
#include "game/uifx/CurrencyFX.h"

COMPONENT(MicroGameTrigger)
void MicroGameTrigger::Describe(Fields& f) {
    FIELDS(microGameId, randomInstead, weightedMicroGames, localCooldown, requireKeyPress, actionKey, prize, paidEffect, reward);
    FIELDS(locks, unlockEffect, unlockSound, unlockLoot);
}

static constexpr int CoinsForSuccess = 3;
static constexpr float CoinsFromHeight = 1.5f;           // the coins come out this many units above the road
static constexpr float WellInView = 0.86f;                // part of the picture's width

void MicroGameTrigger::Awake() { MicroGameManager::PrepareScreen(); }

void MicroGameTrigger::OnTriggerEnter(Collider& other) {
    if (!TouchingPlayer(other)) return;
    _playerInside = true;
    if (!requireKeyPress) TryLaunch();
}

void MicroGameTrigger::OnTriggerExit(Collider& other) { if (TouchingPlayer(other)) _playerInside = false; }

// It may be used again at another place.
void MicroGameTrigger::OnDisable() {
    _playerInside = false;
    _lastLaunchTime = -Infinity;
}

void MicroGameTrigger::Update() { if (requireKeyPress && _playerInside && Input::KeyDown(actionKey)) TryLaunch(); }

void MicroGameTrigger::TryLaunch() {
    auto* games = MicroGameManager::Instance.get();
    auto* run = GameplayManager::Instance.get();
    const bool isHere = (!run || run->IsPlayerOnRoad()) && !TeleportPlatform::IsCarrying();
    if (!games || !games->CanLaunch() || !isHere || Time::unscaledTime - _lastLaunchTime < localCooldown) return;
    auto pay = [self = Ref(this)](const IMicroGame& game) {
        if (!game.Success() || !IRun::Current()) return;
        IRun::Current()->AddLocalCoins(CoinsForSuccess);
        if (self) self->ShowPaid();
    };
    const bool launched = !weightedMicroGames.empty() ? games->Launch(games->PickWeightedId(weightedMicroGames), pay)
        : randomInstead ? games->TryLaunchRandom(pay) : games->Launch(microGameId, pay);
    if (launched) _lastLaunchTime = Time::unscaledTime;
}

void MicroGameTrigger::ShowPaid() {
    if (prize) prize->SetActive(false);
    if (reward) reward->SetActive(true);
    if (locks) StartRoutine(OpenLocks());
    PlayEffect(paidEffect.get(), gameObject->Position());
    CurrencyFX::PlayCoinsFromWorld(gameObject->Position() + Vec3{0, CoinsFromHeight}, CoinsForSuccess);
}

Routine MicroGameTrigger::OpenLocks() {
    const std::vector<Ref<GameObject>> closed(locks->Children().begin(), locks->Children().end());
    for (const Ref<GameObject>& lock : closed) {
        auto seen = [&] { return !lock || !RunCamera() || lock->Position().x < ViewEdgeX(*RunCamera(), WellInView); };
        co_await Until(seen);
        if (!lock) continue;
        auto body = lock->GetComponentInChildren<Collider>();
        const Vec3 middle = body ? body->WorldBounds().Center() : lock->Position();
        PlayEffect(unlockEffect.get(), middle);
        PlaySfx(unlockSound.get());
        if (unlockLoot) ItemBurstSpawner::Spawn(unlockLoot.get(), middle);
        lock->SetActive(false);
    }
}
