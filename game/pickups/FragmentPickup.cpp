#include "game/pickups/FragmentPickup.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/profile/FragmentUnlockService.h"
#include "game/ui/ToastManager.h"

static constexpr float ToastSeconds = 4;                  // it comes in the middle of a run

void FragmentPickup::SetUnlockConfig(FragmentUnlockConfigSO* config) { unlockConfig = config; }
FragmentUnlockConfigSO* FragmentPickup::GetConfig() const { return unlockConfig.get(); }

void FragmentPickup::Awake() {
    CurrencyPickup::Awake();
    if (Face()) _originalColor = Face()->color;
}

void FragmentPickup::OnSpawn() {
    CurrencyPickup::OnSpawn();
    if (Face()) Face()->color = _originalColor;
    UpdateVisualState();
}

bool FragmentPickup::IsWanted() const {
    auto* service = FragmentUnlockService::Instance.get();
    return !service || !unlockConfig || service->NeedsFragments(*unlockConfig);
}

void FragmentPickup::UpdateVisualState() {
    auto* service = FragmentUnlockService::Instance.get();
    if (Face() && service && service->CanUnlock(unlockConfig.get())) Face()->color = unlockReadyColor;
}

void FragmentPickup::Collect(GameObject* collector) {
    if (!CanCollect(collector)) return;
    PlayEffect(collectVfxPrefab.get(), gameObject->Position());
    CurrencyPickup::Collect(collector);                   // from here on the player holds it
    if (!unlockConfig || !showProgressOnCollect) return;
    const int held = unlockConfig->GetCurrentFragments(), required = unlockConfig->requiredFragments;
    if (ToastManager::Instance && required > 0)           // fragments beyond the required number count towards the next unlock
        ToastManager::Instance->ShowSuccess(LocalizeFormat("FRAGMENT_FOUND", (held - 1) % required + 1, required), ToastSeconds);
    OnFragmentCollected(this, held, required);
    if (unlockConfig->HasEnoughFragments()) OnUnlockReady(this, unlockConfig.get());
}

void FragmentPickup::Describe(Fields& f) {
    CurrencyPickup::Describe(f);
    FIELDS(unlockConfig, collectVfxPrefab, unlockReadyColor, showProgressOnCollect);
}
COMPONENT(FragmentPickup)
