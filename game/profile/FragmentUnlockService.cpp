/*
 * Exchanges fragments, which are a currency of the player's profile, for a random locked character
 * or pet. TryUnlock checks, pays, unlocks, saves and then tells listeners, in that order. Changes
 * in currency come in through a subscription made in OnEnable, and lead to progress events and the
 * signal that an unlock is ready. All that the player holds lives in PlayerManager, so without it
 * nothing is held and nothing is locked.
 */
#include "game/profile/FragmentUnlockService.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/core/EventBus.h"
#include "game/core/Note.h"
#include "game/core/PlayerEvents.h"
#include "game/core/SingleInstance.h"
#include "game/core/calls.h"
#include "game/economy/CurrencyManager.h"
#include "game/profile/CharacterData.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"
#include <algorithm>

ASSET(FragmentUnlockConfigSO)
void FragmentUnlockConfigSO::Describe(Fields& f) {
    FIELDS(fragmentType, requiredFragments, targetType, unlockSound, unlockScreenName, showUnlockNotification, notificationLocKey);
}

// ---- what the player holds ----

int FragmentUnlockConfigSO::GetCurrentFragments() const {
    return PlayerManager::Instance ? PlayerManager::Instance->Currency().GetCurrency(fragmentType.get()) : 0;
}

bool FragmentUnlockConfigSO::HasEnoughFragments() const {
    // A missing type or an empty id counts as not enough, even if requiredFragments is 0.
    // TryUnlock relies on this when it reads fragmentType->id to pay.
    return fragmentType && !fragmentType->id.empty() && GetCurrentFragments() >= requiredFragments;
}

float FragmentUnlockConfigSO::GetProgress() const {
    // A requirement of 0 or less is already met, and returning 1 avoids dividing by zero. With 10
    // required, 7 fragments give 0.7 and 14 are cut to 1.
    return requiredFragments <= 0 ? 1 : Clamp01(float(GetCurrentFragments()) / float(requiredFragments));
}

// ---- the service ----

COMPONENT(FragmentUnlockService)
void FragmentUnlockService::Describe(Fields& f) { FIELDS(defaultConfig, enableLogs); }

void FragmentUnlockService::Awake() { BecomeInstance(this); }

void FragmentUnlockService::OnEnable() {
    // Subscribes only if the profile already exists at this moment. OnDisable clears the
    // subscription, so enabling again doesn't make it hear each change twice.
    if (PlayerManager::Instance) _heard.Add(PlayerManager::Instance->Currency().OnCurrencyChanged, this, &FragmentUnlockService::OnCurrencyChanged);
}

// nullptr for a pet that has no egg defined, so callers can treat both cases alike.
static const OwnedEggEntry* EggOf(const PetData& pet, const PlayerManager& profile) { return pet.egg ? profile.PetProgress().GetEgg(pet.egg->eggId) : nullptr; }

std::vector<Asset*> FragmentUnlockService::GetLockedItems(UnlockTargetType target) const {
    auto* profile = PlayerManager::Instance.get();
    std::vector<Asset*> locked;
    if (profile && target == UnlockTargetType::Character) std::ranges::copy(profile->LockedCharacters(), std::back_inserter(locked));
    if (!profile || target != UnlockTargetType::Pet) return locked;
    // Pets whose egg the player has come last: he may have paid for it.
    std::ranges::copy_if(profile->LockedPets(), std::back_inserter(locked), [&](const PetData* pet) { return !EggOf(*pet, *profile); });
    // Pets with an egg become candidates only when no others are left. With locked pets A, B and
    // C, and an egg for C, the list is A and B; once those are unlocked, it is C.
    if (locked.empty()) std::ranges::copy(profile->LockedPets(), std::back_inserter(locked));
    return locked;
}

bool FragmentUnlockService::CanUnlock(const FragmentUnlockConfigSO* config) const {
    return config && config->HasEnoughFragments() && HasLockedItems(config->targetType);
}

bool FragmentUnlockService::NeedsFragments(const FragmentUnlockConfigSO& config) const {
    // Compares with the cost of everything locked: 3 items at 10 fragments need 30, so 29 gives
    // true and 30 gives false. With nothing locked the cost is 0, and no more are needed.
    return config.GetCurrentFragments() < config.requiredFragments * GetLockedCount(config.targetType);
}

// Builds the result of a failed attempt, in which Success keeps its default of false. The details
// go only to the log, not into ErrorMessage.
UnlockResult FragmentUnlockService::Refused(const std::string& why, const std::string& details) const {
    if (enableLogs) Note(Tags::Player, "[FragmentUnlockService] TryUnlock failed: {0}{1}", why, details);
    return {.ErrorMessage = why};
}

// If the player has its egg, it hatches at once.
static void Give(PetData& pet, PlayerManager& profile) {
    if (!EggOf(pet, profile)) return void(profile.Unlock(&pet));
    const std::string& eggId = pet.egg->eggId;
    const auto find = [&](std::string_view id) { return profile.FindEggDefinition(id); };
    // Infinite progress completes the incubation whatever distance the egg asks for, so that it
    // can hatch right away.
    profile.PetProgress().AddIncubationProgress(Infinity, eggId, find);
    // The pet is unlocked from the callback of the hatching, so the egg and the pet change
    // together.
    profile.PetProgress().Hatch(eggId, find, [&](const std::string&) { profile.Unlock(&pet); });
    // If the player had this egg selected, the selection moves on to the pet that came out of it.
    if (EqualsIgnoreCase(profile.SelectedEggId(), eggId)) profile.Select(&pet);
}

// Every refusal returns before the payment, so a failed attempt costs nothing.
UnlockResult FragmentUnlockService::TryUnlock(const FragmentUnlockConfigSO* config) {
    if (!config) return Refused("Missing config");
    // Read before anything is paid, so a refusal reports the amount that was compared.
    const int held = config->GetCurrentFragments(), required = config->requiredFragments;
    if (!config->HasEnoughFragments()) {
        UnlockResult refused = Refused("Not enough fragments", Format(" ({0}/{1})", held, required));
        refused.CurrentFragments = held;
        refused.RequiredFragments = required;
        return refused;
    }
    auto locked = GetLockedItems(config->targetType);
    if (locked.empty()) {
        // Raised only when the player could pay but owns everything, not for the other refusals.
        OnNothingToUnlock();
        return Refused("Nothing to unlock");
    }

    // The upper bound is exclusive, so the index stays within the list, which isn't empty here.
    Asset* item = locked[size_t(Random::Range(0, int(locked.size())))];
    PlayerManager& profile = *PlayerManager::Instance;    // exists, or nothing would be locked
    profile.Currency().AddCurrency(config->fragmentType->id, -required);
    UnlockResult result{.Success = true, .FragmentsSpent = required, .Config = config};
    // GetLockedItems returns plain assets, so the actual type decides how the item is unlocked and
    // which of the two references is set.
    if (auto* pet = dynamic_cast<PetData*>(item)) {
        Give(*pet, profile);
        result.UnlockedPet = pet;
        result.UnlockedName = pet->petName;
        result.UnlockedIcon = pet->icon;
    } else if (auto* character = dynamic_cast<CharacterData*>(item)) {
        profile.Unlock(character);
        result.UnlockedCharacter = character;
        result.UnlockedName = character->characterName;
        result.UnlockedIcon = character->icon;
    }
    if (enableLogs) Note(Tags::Player, "[FragmentUnlockService] Unlocked {0}: {1}", result.UnlockedPet ? "pet" : "character", result.UnlockedName);
    // Saved after both the payment and the unlock, so the stored profile never has one without the
    // other, and before listeners are told.
    profile.SavePlayerData();
    PlaySfx(config->unlockSound.get());
    EventBus::Instance().Publish(PlayerEvents::PlayerFragmentUnlockEvent{.UnlockedName = result.UnlockedName, .UnlockedIcon = result.UnlockedIcon.get(),
                                                                        .IsCharacter = bool(result.UnlockedCharacter), .FragmentsSpent = required});
    OnUnlocked(result);
    return result;
}

void FragmentUnlockService::OnCurrencyChanged(const std::string& currencyId, int amount) {
    // Only the currency of the default config is followed. Other configs can be passed to
    // TryUnlock, but they bring no progress events.
    if (!defaultConfig || !defaultConfig->fragmentType || currencyId != defaultConfig->fragmentType->id) return;
    const int required = defaultConfig->requiredFragments;
    EventBus::Instance().Publish(PlayerEvents::PlayerFragmentProgressEvent{.FragmentId = currencyId, .Current = amount, .Required = required});
    // Progress is published for every change, but readiness only if something can be unlocked now.
    // It isn't remembered: with 10 required, reaching 10 and then 11 raises OnUnlockReady both
    // times.
    if (!defaultConfig->showUnlockNotification || !CanUnlock()) return;
    OnUnlockReady(*defaultConfig);
    if (enableLogs) Note(Tags::Player, "[FragmentUnlockService] Unlock ready! Fragments: {0}/{1}", amount, required);
}
