// What changes in the player's profile, published on the EventBus:
//     EventBus::Instance().Publish(PlayerEvents::PlayerPetChangedEvent{.PetName = pet});
#pragma once
#include <string>

class SkinData;
class Sprite;
struct PlayerData;

struct IPlayerEvent { using Family = IPlayerEvent; };     // subscribe to this to receive them all

namespace PlayerEvents {
struct PlayerCurrencyChangedEvent : IPlayerEvent {
    std::string CurrencyId = "coin";
    int NewValue = 0, PreviousValue = -1;                 // -1: there is none
    int Coins = 0, Gems = 0;                              // the current balances
    int Delta() const { return PreviousValue < 0 ? 0 : NewValue - PreviousValue; }
};
struct PlayerCurrencyCollectedEvent : IPlayerEvent { std::string CurrencyId; int Amount = 0, NewTotal = 0; };
struct PlayerDataLoadedEvent : IPlayerEvent { const PlayerData* Data = nullptr; };
struct PlayerGodModeChangedEvent : IPlayerEvent { bool GodMode = false; };
struct PlayerUnlockedSkinEvent : IPlayerEvent { const SkinData* Skin = nullptr; };
struct PlayerUnlockedCharacterSkinEvent : IPlayerEvent { const SkinData* Skin = nullptr; };
struct PlayerUnlockedPetSkinEvent : IPlayerEvent { const SkinData* Skin = nullptr; };
struct PlayerSkinChangedEvent : IPlayerEvent { const SkinData* Skin = nullptr; };
struct PlayerCharacterSkinChangedEvent : IPlayerEvent { const SkinData* Skin = nullptr; };
struct PlayerPetSkinChangedEvent : IPlayerEvent { const SkinData* Skin = nullptr; };
struct PlayerUnlockedCharacterEvent : IPlayerEvent { std::string CharacterName; };
struct PlayerCharacterChangedEvent : IPlayerEvent { std::string CharacterName; };
struct PlayerUnlockedPetEvent : IPlayerEvent { std::string PetName; };
struct PlayerPetChangedEvent : IPlayerEvent { std::string PetName; };
struct PlayerEggSelectionChangedEvent : IPlayerEvent { std::string EggId; };
struct PlayerFragmentUnlockEvent : IPlayerEvent {
    std::string UnlockedName;
    const Sprite* UnlockedIcon = nullptr;
    bool IsCharacter = false;
    int FragmentsSpent = 0;
    bool IsPet() const { return !IsCharacter; }
};
struct PlayerFragmentProgressEvent : IPlayerEvent {
    std::string FragmentId;
    int Current = 0, Required = 0;
    float Progress() const { return Required < 1 ? 0 : float(Current) / float(Required); }   // above 1 when more are held
};
// In aggregate mode, this event takes the place of one event per currency and of the loaded event.
struct PlayerDataAggregateEvent : IPlayerEvent { int Coins = 0, Gems = 0; std::string Character, Pet; int Level = 0; };
}
