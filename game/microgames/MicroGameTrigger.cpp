#include "game/microgames/MicroGameTrigger.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "game/core/IRun.h"
#include "game/core/contact.h"
#include "game/microgames/MicroGameManager.h"

COMPONENT(MicroGameTrigger)
void MicroGameTrigger::Describe(Fields& f) { FIELDS(microGameId, randomInstead, localCooldown, requireKeyPress, actionKey); }

static constexpr int CoinsForSuccess = 3;

void MicroGameTrigger::OnTriggerEnter(Collider& other) {
    if (!TouchingPlayer(other)) return;
    _playerInside = true;
    if (!requireKeyPress) TryLaunch();
}

void MicroGameTrigger::OnTriggerExit(Collider& other) { if (TouchingPlayer(other)) _playerInside = false; }

void MicroGameTrigger::Update() { if (requireKeyPress && _playerInside && Input::KeyDown(actionKey)) TryLaunch(); }

void MicroGameTrigger::TryLaunch() {
    auto* games = MicroGameManager::Instance.get();
    IRun* run = IRun::Current();
    if (!games || !games->CanLaunch() || (run && !run->AllowsPlayerInput()) || Time::unscaledTime - _lastLaunchTime < localCooldown) return;
    auto pay = [](const IMicroGame& game) { if (game.Success() && IRun::Current()) IRun::Current()->AddLocalCoins(CoinsForSuccess); };
    if (randomInstead ? games->TryLaunchRandom(pay) : games->Launch(microGameId, pay)) _lastLaunchTime = Time::unscaledTime;
}
