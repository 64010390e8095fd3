// Fragments: found in runs, and enough of them unlock a character or pet by chance.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "engine/scene/component.h"
#include "game/core/SoundEventSO.h"

class CharacterData;
class FragmentTypeSO;
class PetData;
class Sprite;

ENUM(UnlockTargetType, Character, Pet)

class FragmentUnlockConfigSO final : public Asset {
public:
    Ref<FragmentTypeSO> fragmentType;
    int requiredFragments = 10;
    UnlockTargetType targetType = UnlockTargetType::Character;
    Ref<SoundEventSO> unlockSound;
    std::string unlockScreenName = "UnlockReward";        // has no effect: nothing reads it
    bool showUnlockNotification = true;
    std::string notificationLocKey = "FRAGMENT_UNLOCK_READY";   // has no effect: nothing reads it

    // ---- what the player holds ----
    int GetCurrentFragments() const;
    bool HasEnoughFragments() const;
    float GetProgress() const;                            // 0 to 1
    void Describe(Fields& f);
};

struct UnlockResult {
    bool Success = false;
    std::string ErrorMessage;
    std::string UnlockedName;
    Ref<Sprite> UnlockedIcon;
    Ref<CharacterData> UnlockedCharacter;                 // only one of the two is set
    Ref<PetData> UnlockedPet;
    int FragmentsSpent = 0, CurrentFragments = 0, RequiredFragments = 0;
    const FragmentUnlockConfigSO* Config = nullptr;
    bool IsCharacter() const { return bool(UnlockedCharacter); }
    bool IsPet() const { return bool(UnlockedPet); }
};

class FragmentUnlockService final : public Component {
public:
    static inline Ref<FragmentUnlockService> Instance;
    bool enableLogs = true;                               // when on, unlocking is logged

    const FragmentUnlockConfigSO* DefaultConfig() const { return defaultConfig.get(); }
    bool CanUnlock() const { return CanUnlock(DefaultConfig()); }
    bool CanUnlock(const FragmentUnlockConfigSO* config) const;
    UnlockResult TryUnlock() { return TryUnlock(DefaultConfig()); }
    UnlockResult TryUnlock(const FragmentUnlockConfigSO* config);   // pays only for what it unlocks

    std::vector<Asset*> GetLockedItems(UnlockTargetType target) const;   // finds characters or pets
    int GetLockedCount(UnlockTargetType target) const { return int(GetLockedItems(target).size()); }
    bool HasLockedItems(UnlockTargetType target) const { return GetLockedCount(target) > 0; }
    bool NeedsFragments(const FragmentUnlockConfigSO& config) const;   // true while the fragments held aren't enough for all locked items

    Event<const FragmentUnlockConfigSO&> OnUnlockReady;   // raised when the player holds enough for one item
    Event<const UnlockResult&> OnUnlocked;
    Event<> OnNothingToUnlock;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    UnlockResult Refused(const std::string& why, const std::string& details = "") const;
    void OnCurrencyChanged(const std::string& currencyId, int amount);

    Ref<FragmentUnlockConfigSO> defaultConfig;
    Subscriptions _heard;
};
