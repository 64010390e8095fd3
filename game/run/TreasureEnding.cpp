// The part of a level's ending that belongs to a treasure chest.
#include "engine/base/time.h"
#include "game/camera/CameraManager.h"
#include "game/core/IPlayerController.h"
#include "game/exploits/ExploitSO.h"
#include "game/level/LevelGenerator.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pickups/CurrencyPickup.h"
#include "game/pickups/TreasureChest.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/run/GameplayManager.h"
#include "game/run/LevelEnding.h"
#include "game/run/OutroSequence.h"
#include "game/run/RunSessionManager.h"

namespace {
constexpr float LongestWait = 5;                          // seconds of real time, for each thing that the ending waits for
constexpr float ComeNear = 0.5f;                          // seconds in which the camera does
constexpr float LastLook = 0.9f;                          // the last coins are still on their way to their counter

template <class Done> Routine WaitFor(Done& done) {
    for (float waited = 0; !done() && waited < LongestWait; waited += Time::unscaledDeltaTime) co_await NextFrame();
}

CurrencyPickup* StillThere(const Ref<GameObject>& item) { // not taken yet
    auto pickup = item && item->ActiveInHierarchy() ? item->GetComponent<CurrencyPickup>() : nullptr;
    return pickup && !pickup->IsCollected() ? pickup : nullptr;
}
}

void LevelEnding::OpenTreasure(GameObject* player, TreasureChest* chest) {
    if (_chest || _run.lives.IsCaught()) return;
    _run.SetState(GameplayState::Outro);
    _run.StopScoring();
    if (_run.levelGenerator) _run.levelGenerator->SetFreezeScrolling(true);
    if (IPlayerController* runner = player ? player->GetComponent<IPlayerController>() : _run.GetPlayer()) {
        runner->EnableAutoMode(true);
        runner->ForceIdle();
    }

    _run.StopRoutine(_ending);                            // without a treasure it would end otherwise
    _firstSegment = _lastSegment = nullptr;
    _chest = chest ? chest : FindFirst<TreasureChest>();
    if (_chest) {
        _heard.Add(_chest->OnRewardsGranted, this, &LevelEnding::SecureLoot);
        _heard.Add(_chest->OnExploitRolled, this, &LevelEnding::RememberCard);
        SecureLoot();                                     // nothing can lose the level any more
    }
    _ending = _run.StartRoutine(CompleteWithTreasure());
}

// Nothing that is missing or goes wrong on the way keeps the level from its end.
Routine LevelEnding::CompleteWithTreasure() {
    PlayOutro();
    auto outroIsOver = [this] { return !_outro || !_outro->IsPlaying(); };
    co_await WaitFor(outroIsOver);
    RunAtNormalSpeed();
    if (CameraManager::Instance) CameraManager::Instance->ResetZoom(ComeNear);

    auto isOpen = [this] { return !_chest || _chest->IsOpen(); };
    co_await WaitFor(isOpen);
    auto hasAll = [this] { return !_chest || std::ranges::none_of(_chest->Loot(), StillThere); };
    co_await WaitFor(hasAll);
    CollectLoot();
    co_await RealSeconds{LastLook};

    if (Ref<ExploitSO> card = _chest ? _chest->RolledExploit() : nullptr) co_await ExploitOffer::Make(card);
    Complete();
}

void LevelEnding::RememberCard(ExploitSO* card) { ExploitOffer::Remember(card); }

// What flies about is the player's already, should the game die before he has it.
void LevelEnding::SecureLoot() {
    auto* session = RunSessionManager::Instance.get();
    if (!session || !PlayerManager::Instance) return;
    const RunResult run = _run.CollectResult(RunEnd::LevelComplete, "treasure");
    int coins = run.baseCoins, gems = run.gems;
    for (auto& item : _chest->Loot()) {
        CurrencyPickup* pickup = StillThere(item);
        CurrencyTypeSO* currency = pickup ? pickup->currencyType.get() : nullptr;
        if (dynamic_cast<CoinTypeSO*>(currency)) coins += RoundHalfEven(GameplayModifierManager::CoinMultiplier() * float(currency->amount));
        if (dynamic_cast<GemTypeSO*>(currency)) gems += currency->amount;
    }
    PlayerManager::Instance->SecureRun({session->ComputeCoinsWithGlobalBonus(coins), gems});
}

void LevelEnding::CollectLoot() {
    if (!_chest || !_run.GetPlayer()) return;
    for (auto& item : _chest->Loot()) if (auto* pickup = StillThere(item)) pickup->Collect(_run.GetPlayer()->SceneObject());
}
