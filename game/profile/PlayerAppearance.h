// Which characters, skins and pets the player has, and which are selected. The profile keeps their names, case-insensitive; the
// records come from the catalogue. Unlocking doesn't save by itself, choosing does.
#pragma once
#include "engine/base/ref.h"
#include <string>
#include <vector>

class CharacterData;
class EggDefinitionSO;
class GameContentCatalogSO;
class PetData;
class SkinData;
struct PlayerData;

class PlayerAppearance {
public:
    // ---- chosen ----
    const std::string& SelectedCharacter() const;         // empty: none
    const std::string& SelectedPet() const;
    const std::string& SelectedEggId() const;             // a player has a pet or an egg with him, never both
    bool HasActiveEgg() const { return !SelectedEggId().empty(); }
    bool RunsWithPet() const;                             // the selected one, or a guest of the PetArmy modifier
    CharacterData* GetSelectedCharacterData() const { return GetCharacterData(SelectedCharacter()); }
    PetData* GetSelectedPetData() const { return GetPetData(SelectedPet()); }
    SkinData* SelectedSkin() const { return _selectedSkin.get(); }   // the last one that was selected, for any character or pet
    SkinData* SelectedCharacterSkin() const;              // one of the selected character's own: the last that it wore, or its first
    SkinData* SelectedPetSkin() const;
    SkinData* WornBy(const CharacterData* character) const;   // it also knows what a character wears that isn't selected
    SkinData* WornBy(const PetData* pet) const;

    // False for locked items, without a change. True for one that is selected already.
    bool Select(SkinData* skin);
    bool Select(CharacterData* character);
    bool Select(PetData* pet);
    bool SelectCharacter(std::string_view name) { return Select(GetCharacterData(name)); }
    bool SelectPet(std::string_view name) { return Select(GetPetData(name)); }
    bool SelectEgg(const std::string& eggId);
    void ClearEggSelection();
    void ClearPetSelection();

    // ---- unlocked ----
    bool IsUnlocked(const SkinData* skin) const;
    bool IsUnlocked(const CharacterData* character) const;
    bool IsUnlocked(const PetData* pet) const;
    bool IsCharacterUnlocked(std::string_view name) const;
    bool IsPetUnlocked(std::string_view name) const;
    bool IsCharacterSkinUnlocked(const SkinData* skin) const;   // by a record of earlier versions, or because it was chosen
    bool IsPetSkinUnlocked(const SkinData* skin) const;
    std::vector<CharacterData*> UnlockedCharacters() const;
    std::vector<PetData*> OwnedPets() const;
    std::vector<CharacterData*> LockedCharacters() const;
    std::vector<PetData*> LockedPets() const;
    std::vector<SkinData*> UnlockedSkins() const;
    std::vector<SkinData*> UnlockedCharacterSkins() const;
    std::vector<SkinData*> UnlockedPetSkins() const;

    bool Unlock(SkinData* skin);                          // true when it is new
    bool Unlock(CharacterData* character);
    bool Unlock(PetData* pet);
    template <class Item> bool UnlockAndSave(Item* item) { return Unlock(item) && Saved(); }
    bool UnlockCharacter(std::string_view name) { return Unlock(GetCharacterData(name)); }
    bool UnlockPet(std::string_view name) { return Unlock(GetPetData(name)); }
    void UnlockAll();
    void ResetUnlocks();                                  // leaves only what every player has

    CharacterData* GetCharacterData(std::string_view name) const;   // nullptr when there is none
    PetData* GetPetData(std::string_view name) const;
    const EggDefinitionSO* FindEggDefinition(std::string_view eggId) const;

protected:
    PlayerAppearance(PlayerData& data, const Ref<GameContentCatalogSO>& catalog) : _data(data), _catalog(catalog) {}
    void RestoreNames();                                  // has to be called after the record was read
    void UnlockFreeItems();
    void EnsureDefaultSelections();                       // there has to be a selected character
private:
    static bool Saved();
    PlayerData& _data;
    const Ref<GameContentCatalogSO>& _catalog;
    Ref<SkinData> _selectedSkin;
};
