// A fragment: enough of them unlock a character or a pet. It glows once the player holds that many.
#pragma once
#include "game/pickups/CurrencyPickup.h"

class FragmentUnlockConfigSO;

class FragmentPickup final : public CurrencyPickup {
public:
    static inline Event<FragmentPickup*, int, int> OnFragmentCollected;   // the numbers are how many the player holds now, and how many he needs
    static inline Event<FragmentPickup*, FragmentUnlockConfigSO*> OnUnlockReady;

    void SetUnlockConfig(FragmentUnlockConfigSO* config);
    FragmentUnlockConfigSO* GetConfig() const;            // may be nullptr
    void UpdateVisualState();

    void Collect(GameObject* collector) override;
    void OnSpawn() override;
    bool IsWanted() const override;                       // true while there is a character or a pet left to unlock
    void Awake() override;
    void Describe(Fields& f);
private:
    Ref<FragmentUnlockConfigSO> unlockConfig;
    Ref<Template> collectVfxPrefab;
    Color unlockReadyColor{1, 0.8f, 0.2f, 1};
    bool showProgressOnCollect = true;
    Color _originalColor;
};
