#include "game/run/TreasureEnding.h"
#include "engine/base/time.h"
#include "game/camera/CameraManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/RunResult.h"
#include "game/exploits/ExploitSO.h"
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
constexpr float ComeNear = 0.5f;                          // seconds of the camera's way back
constexpr float LastLook = 0.9f;                          // seconds in which the last coins fly to their counter

// A second more than the outro takes with all its effects.
float LongestOutro(const OutroSettingsSO& outro) {
    return std::max(0.f, outro.matrixRainDuration) + outro.delay + outro.duration + std::max(0.f, outro.fadeDelay + outro.fadeDuration) + 1;
}

template <class Done> Routine WaitFor(Done& done, float longest = LongestWait) {
    for (float waited = 0; !done() && waited < longest; waited += Time::unscaledDeltaTime) co_await NextFrame();
}

CurrencyPickup* StillThere(const Ref<GameObject>& item) { // not taken yet
    auto pickup = item && item->ActiveInHierarchy() ? item->GetComponent<CurrencyPickup>() : nullptr;
    return pickup && !pickup->IsCollected() ? pickup : nullptr;
}
}

void TreasureEnding::Begin(TreasureChest* chest) {
    _chest = chest ? chest : FindFirst<TreasureChest>();
    if (!_chest) return;
    _heard.Add(_chest->OnRewardsGranted, this, &TreasureEnding::SecureLoot);
    ExploitOffer::Remember(_chest->RolledExploit());
    SecureLoot();
}

void TreasureEnding::Finish() {
    _chest = nullptr;
    _heard.Clear();
}

// The waits have time limits, so that nothing missing or broken keeps the level from ending.
Routine TreasureEnding::Open(Ref<OutroSequence> outro) {
    auto outroIsOver = [&] { return !outro || !outro->IsPlaying(); };
    co_await WaitFor(outroIsOver, outro && outro->settings ? LongestOutro(*outro->settings) : LongestWait);
    LevelEnding::RunAtNormalSpeed();
    if (CameraManager::Instance) CameraManager::Instance->ResetZoom(ComeNear);

    auto isOpen = [this] { return !_chest || _chest->IsOpen(); };
    co_await WaitFor(isOpen);
    auto hasAll = [this] { return !_chest || std::ranges::none_of(_chest->Loot(), StillThere); };
    co_await WaitFor(hasAll);
    CollectLoot();

    if (Ref<ExploitSO> card = _chest ? _chest->RolledExploit() : nullptr) co_await ExploitOffer::Make(card);   // it begins with a pause of its own
    else co_await RealSeconds{LastLook};
    _level.Complete();
}

// Saves what is still in the chest and the loot that isn't collected yet, too, in case the game is killed.
void TreasureEnding::SecureLoot() {
    if (!PlayerManager::Instance) return;
    RunResult run = _run.CollectResult(RunEnd::LevelComplete, "treasure");
    _level.SaveStars(run);
    auto add = [&](const CurrencyPickup* pickup, int count) {
        const CurrencyTypeSO* currency = pickup ? pickup->currencyType.get() : nullptr;
        if (dynamic_cast<const CoinTypeSO*>(currency)) run.baseCoins += count * GameplayModifierManager::CoinsFor(currency->amount);
        if (dynamic_cast<const GemTypeSO*>(currency)) run.gems += count * currency->amount;
    };
    for (auto& item : _chest->Content()) add(item.prefab->Get<CurrencyPickup>(), item.count);
    for (auto& item : _chest->Loot()) add(StillThere(item), 1);
    run.coins = RunSessionManager::Ensure().ComputeCoinsWithGlobalBonus(run.baseCoins);
    PlayerManager::Instance->SecureRun(run);
}

void TreasureEnding::CollectLoot() {
    if (!_chest || !_run.GetPlayer()) return;
    for (auto& item : _chest->Loot()) if (auto* pickup = StillThere(item)) pickup->Collect(_run.GetPlayer()->SceneObject());
}
