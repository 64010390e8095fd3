// One row of the menus' lists of characters, pets and eggs.
#pragma once
#include "engine/draw/sprite.h"
#include "game/profile/PetData.h"
#include <optional>

class CharacterData;

struct EntityItemData {
    Ref<Sprite> icon;
    std::string entityName, displayName;                  // the item's key in the profile, and the name that players read
    // The item itself is a character, a pet or a skin.
    Ref<const CharacterData> character;
    Ref<const PetData> pet;                               // a pet also stands for its egg
    Ref<SkinData> skin;
    bool isUnlocked = true;                               // the lists set this from the player's profile
    std::vector<Ref<SkinData>> skins;
    int price = 0;
    Ref<CurrencyTypeSO> currency;
    int rarity = 0;
    bool isEgg = false;
    std::string eggId;
    bool hasEvolution = false, isEvolutionReady = false, showProgress = false;   // only the list of pets fills in these and what follows
    float progressFill = 0;
    std::string progressText;

    bool IsFree() const { return price <= 0; }
    std::string CurrencyId() const;                       // "coin" if there is no currency
    std::string GetFormattedPrice() const;

    static std::optional<EntityItemData> FromCharacter(const CharacterData* character);   // nullopt for nullptr
    static std::optional<EntityItemData> FromPet(const PetData* pet);
    static std::optional<EntityItemData> FromPetEgg(const PetData* pet);   // gives the pet itself if it has no egg
    static std::optional<EntityItemData> FromSkin(SkinData* skin);
};
