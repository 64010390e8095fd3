/*
 * Turns a character, pet, egg or skin into the common row that menus show. Each factory copies
 * what the lists need and keeps a reference to the item itself, and gives nullopt for nullptr.
 * Rows are snapshots: icon, price and skins are those of the moment when the row is made. The egg
 * row is built on top of the pet row.
 */
#include "game/profile/EntityItemData.h"
#include "game/economy/Price.h"
#include "game/profile/CharacterData.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PetVisualsSO.h"

// Price holds the rules for currency and formatting, so the row builds one on the spot instead of
// repeating them.
std::string EntityItemData::CurrencyId() const { return Price{price, currency}.CurrencyId(); }
std::string EntityItemData::GetFormattedPrice() const { return Price{price, currency}.GetFormattedPrice(); }

std::optional<EntityItemData> EntityItemData::FromCharacter(const CharacterData* character) {
    if (!character) return std::nullopt;
    EntityItemData row{.icon = character->icon, .entityName = character->characterName, .displayName = character->DisplayName(), .character = character, .price = character->price, .currency = character->currency};
    // Skins are part of the visuals, so the row has them only while this character's visuals are
    // the loaded ones; otherwise the list stays empty.
    if (auto* visuals = character->Visuals()) row.skins = visuals->skins;
    return row;
}

std::optional<EntityItemData> EntityItemData::FromPet(const PetData* pet) {
    if (!pet) return std::nullopt;
    // No price is set, so it stays 0 and IsFree() is true for a pet's row. The icon is that of the
    // evolution stage reached.
    EntityItemData row{.icon = pet->CurrentIcon(), .entityName = pet->petName, .displayName = pet->petName, .pet = pet, .rarity = int(pet->rarity)};
    if (auto* visuals = pet->Visuals()) row.skins = visuals->skins;
    return row;
}

std::optional<EntityItemData> EntityItemData::FromPetEgg(const PetData* pet) {
    auto row = FromPet(pet);
    // The row is tested first: it is empty for a null pet, and only that keeps pet->egg from being
    // read through nullptr.
    if (!row || !pet->egg) return row;
    // An egg without its own icon keeps the pet's. Name and rarity also stay the pet's, so the egg
    // is identified by eggId.
    if (pet->egg->eggIcon) row->icon = pet->egg->eggIcon;
    row->skins.clear();
    row->price = pet->egg->Tier().hatchPrice;
    row->currency = pet->egg->Tier().hatchCurrency;
    row->isEgg = true;
    row->eggId = pet->egg->eggId;
    return row;
}

std::optional<EntityItemData> EntityItemData::FromSkin(SkinData* skin) {
    if (!skin) return std::nullopt;
    return EntityItemData{.icon = skin->icon, .entityName = skin->SkinName(), .displayName = skin->DisplayName(), .skin = skin, .price = skin->price, .currency = skin->currency};
}
