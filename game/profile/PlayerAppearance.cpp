#include "game/profile/PlayerAppearance.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/ContentList.h"
#include "game/core/EventBus.h"
#include "game/core/IgnoreCase.h"
#include "game/core/Note.h"
#include "game/core/PlayerEvents.h"
#include "game/core/calls.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/CharacterData.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PetVisualsSO.h"
#include "game/profile/PlayerData.h"
#include <algorithm>
#include <ranges>
#include <set>

using namespace PlayerEvents;

// ---- names as the profile keeps them ----

static const std::string* FindName(const std::vector<std::string>& names, std::string_view name) {
    auto found = std::ranges::find_if(names, [&](auto& n) { return EqualsIgnoreCase(n, name); });
    return name.empty() || found == names.end() ? nullptr : &*found;
}
static bool AddName(std::vector<std::string>& names, const std::string& name) {
    if (name.empty() || FindName(names, name)) return false;
    names.push_back(name);
    return true;
}

// Names that differ only in their letter case are one; what is chosen is spelled like the name that stays.
void PlayerAppearance::RestoreNames() {
    auto restore = [](std::vector<std::string>& names, std::string* selected) {
        std::set<std::string, IgnoreCase> known;
        std::erase_if(names, [&](auto& name) { return name.empty() || !known.insert(name).second; });
        if (!selected) return;
        auto kept = known.find(*selected);
        *selected = kept == known.end() ? "" : *kept;
    };
    restore(_data.unlockedSkins, nullptr);
    restore(_data.unlockedCharacterSkins, &_data.selectedCharacterSkin);
    restore(_data.unlockedPetSkins, &_data.selectedPetSkin);
    restore(_data.unlockedCharacters, &_data.selectedCharacter);
    restore(_data.ownedPets, &_data.selectedPet);
    _selectedSkin = nullptr;
}

// ---- records of the catalogue ----

CharacterData* PlayerAppearance::GetCharacterData(std::string_view name) const { return _catalog ? _catalog->GetCharacter(name) : nullptr; }
PetData* PlayerAppearance::GetPetData(std::string_view name) const { return _catalog ? _catalog->GetPet(name) : nullptr; }

using Skins = std::vector<Ref<SkinData>>;
template <class Visuals> static const Skins& SkinsAt(const std::string& path) {
    static const Skins none;
    auto visuals = Assets::Find<Visuals>(path);
    return visuals ? visuals->skins : none;
}
static const Skins& SkinsOf(const CharacterData* character) { return SkinsAt<CharacterVisualsSO>(character ? character->visualsResourcePath : ""); }
static const Skins& SkinsOf(const PetData* pet) { return SkinsAt<PetVisualsSO>(pet ? pet->visualsResourcePath : ""); }
template <class Owner> static SkinData* FindSkin(const std::vector<Owner*>& owners, std::string_view name) {
    for (Owner* owner : owners) if (auto* skin = FindEntry(SkinsOf(owner), &SkinData::SkinName, name)) return skin;
    return nullptr;
}
template <class Owner> static bool HaveSkin(const std::vector<Owner*>& owners, const SkinData* skin) {
    return std::ranges::any_of(owners, [&](Owner* owner) { return std::ranges::any_of(SkinsOf(owner), [&](auto& own) { return own == skin; }); });
}

template <class Find> static auto Found(const std::vector<std::string>& names, Find find) {
    std::vector<decltype(find(names[0]))> records;
    for (auto& name : names) if (auto* record = find(name)) records.push_back(record);
    return records;
}
std::vector<CharacterData*> PlayerAppearance::UnlockedCharacters() const { return Found(_data.unlockedCharacters, [&](auto& name) { return GetCharacterData(name); }); }
std::vector<PetData*> PlayerAppearance::OwnedPets() const { return Found(_data.ownedPets, [&](auto& name) { return GetPetData(name); }); }

std::vector<CharacterData*> PlayerAppearance::LockedCharacters() const {
    auto characters = _catalog ? _catalog->Characters() : std::vector<CharacterData*>();
    std::erase_if(characters, [&](auto* character) { return IsUnlocked(character); });
    return characters;
}
std::vector<PetData*> PlayerAppearance::LockedPets() const {
    auto pets = _catalog ? _catalog->Pets() : std::vector<PetData*>();
    std::erase_if(pets, [&](auto* pet) { return IsUnlocked(pet); });
    return pets;
}

std::vector<SkinData*> PlayerAppearance::UnlockedCharacterSkins() const {
    if (!_catalog) return {};
    return Found(_data.unlockedCharacterSkins, [owners = _catalog->Characters()](auto& name) { return FindSkin(owners, name); });
}
std::vector<SkinData*> PlayerAppearance::UnlockedPetSkins() const {
    if (!_catalog) return {};
    return Found(_data.unlockedPetSkins, [owners = _catalog->Pets()](auto& name) { return FindSkin(owners, name); });
}
std::vector<SkinData*> PlayerAppearance::UnlockedSkins() const {
    if (!_catalog) return {};
    return Found(_data.unlockedSkins, [characters = _catalog->Characters(), pets = _catalog->Pets()](auto& name) {
        SkinData* skin = FindSkin(characters, name);
        return skin ? skin : FindSkin(pets, name);
    });
}

// ---- unlocked ----

bool PlayerAppearance::IsCharacterUnlocked(std::string_view name) const { return FindName(_data.unlockedCharacters, name); }
bool PlayerAppearance::IsPetUnlocked(std::string_view name) const { return FindName(_data.ownedPets, name); }
bool PlayerAppearance::IsUnlocked(const SkinData* skin) const {
    return skin && (skin->IsFree() || FindName(_data.unlockedSkins, skin->SkinName()) || IsCharacterSkinUnlocked(skin) || IsPetSkinUnlocked(skin));
}
bool PlayerAppearance::IsUnlocked(const CharacterData* character) const { return character && IsCharacterUnlocked(character->characterName); }
bool PlayerAppearance::IsUnlocked(const PetData* pet) const { return pet && IsPetUnlocked(pet->petName); }
bool PlayerAppearance::IsCharacterSkinUnlocked(const SkinData* skin) const { return skin && FindName(_data.unlockedCharacterSkins, skin->SkinName()); }
bool PlayerAppearance::IsPetSkinUnlocked(const SkinData* skin) const { return skin && FindName(_data.unlockedPetSkins, skin->SkinName()); }

template <class UnlockedEvent> static bool AddAndTell(std::vector<std::string>& names, const std::string& name, const char* kind, const UnlockedEvent& event) {
    if (!AddName(names, name)) return false;
    Logger::LogInfo("[PlayerManager] Unlocked " + (kind + (": " + name)), Tags::Player);
    EventBus::Instance().Publish(event);
    return true;
}
bool PlayerAppearance::Unlock(SkinData* skin) {
    return skin && AddAndTell(_data.unlockedSkins, skin->SkinName(), "skin", PlayerUnlockedSkinEvent{.Skin = skin});
}
bool PlayerAppearance::Unlock(CharacterData* character) {
    return character && AddAndTell(_data.unlockedCharacters, character->characterName, "character", PlayerUnlockedCharacterEvent{.CharacterName = character->characterName});
}
bool PlayerAppearance::Unlock(PetData* pet) {
    return pet && AddAndTell(_data.ownedPets, pet->petName, "pet", PlayerUnlockedPetEvent{.PetName = pet->petName});
}

bool PlayerAppearance::Saved() {
    SaveProfile();
    return true;
}

void PlayerAppearance::UnlockAll() {
    if (!_catalog) return;
    auto unlock = [&](auto* owner) {
        Unlock(owner);
        for (auto& skin : SkinsOf(owner)) Unlock(skin.get());
    };
    std::ranges::for_each(_catalog->Characters(), unlock);
    std::ranges::for_each(_catalog->Pets(), unlock);
    SaveProfile();
}

void PlayerAppearance::ResetUnlocks() {
    for (auto* names : {&_data.unlockedSkins, &_data.unlockedCharacterSkins, &_data.unlockedPetSkins, &_data.unlockedCharacters, &_data.ownedPets}) names->clear();
    for (auto* name : {&_data.selectedCharacter, &_data.selectedCharacterSkin, &_data.selectedPet, &_data.selectedPetSkin, &_data.selectedEggId}) name->clear();
    _selectedSkin = nullptr;
    UnlockFreeItems();
}

void PlayerAppearance::UnlockFreeItems() {
    if (!_catalog) return;
    for (CharacterData* character : _catalog->Characters()) if (character->IsFree()) AddName(_data.unlockedCharacters, character->characterName);
}

// ---- chosen ----

const std::string& PlayerAppearance::SelectedCharacter() const { return _data.selectedCharacter; }
const std::string& PlayerAppearance::SelectedPet() const { return _data.selectedPet; }
const std::string& PlayerAppearance::SelectedEggId() const { return _data.selectedEggId; }
bool PlayerAppearance::RunsWithPet() const { return !SelectedPet().empty() || GameplayModifierManager::Active(GameplayModifierType::PetArmy); }

// Each character and pet keeps its last skin. `worn` lists the skins of all, the latest at the end.
static SkinData* OwnSkin(const Skins& own, const std::string& chosen, const std::vector<std::string>& worn) {
    if (auto* skin = FindEntry(own, &SkinData::SkinName, chosen)) return skin;
    for (auto name = worn.rbegin(); name != worn.rend(); ++name) if (auto* skin = FindEntry(own, &SkinData::SkinName, *name)) return skin;
    return EntryAt(own, 0);
}
SkinData* PlayerAppearance::WornBy(const CharacterData* character) const { return OwnSkin(SkinsOf(character), _data.selectedCharacterSkin, _data.unlockedCharacterSkins); }
SkinData* PlayerAppearance::WornBy(const PetData* pet) const { return OwnSkin(SkinsOf(pet), _data.selectedPetSkin, _data.unlockedPetSkins); }
SkinData* PlayerAppearance::SelectedCharacterSkin() const { return WornBy(GetSelectedCharacterData()); }
SkinData* PlayerAppearance::SelectedPetSkin() const { return WornBy(GetSelectedPetData()); }

static bool Refuse(const char* kind) {
    Logger::LogWarning("[PlayerManager] Select<" + (kind + std::string(">: unsupported or locked")), Tags::Player);
    return false;
}

bool PlayerAppearance::Select(SkinData* skin) {
    if (!skin) return false;
    if (!IsUnlocked(skin)) return Refuse("SkinData");
    if (skin == _selectedSkin) return true;
    _selectedSkin = skin;
    auto wear = [&](std::string& selected, std::vector<std::string>& unlocked) {
        std::erase_if(unlocked, [&](auto& name) { return EqualsIgnoreCase(name, skin->SkinName()); });
        unlocked.push_back(skin->SkinName());
        selected = skin->SkinName();
    };
    if (_catalog && HaveSkin(_catalog->Characters(), skin)) wear(_data.selectedCharacterSkin, _data.unlockedCharacterSkins);
    if (_catalog && HaveSkin(_catalog->Pets(), skin)) wear(_data.selectedPetSkin, _data.unlockedPetSkins);
    EventBus::Instance().Publish(PlayerSkinChangedEvent{.Skin = skin});
    return Saved();
}

// Names are stored as they are spelled in the lists of unlocked items.
bool PlayerAppearance::Select(CharacterData* character) {
    if (!character) return false;
    const std::string* name = FindName(_data.unlockedCharacters, character->characterName);
    if (!name) return Refuse("CharacterData");
    if (_data.selectedCharacter == *name) return true;
    _data.selectedCharacter = *name;
    EventBus::Instance().Publish(PlayerCharacterChangedEvent{.CharacterName = character->characterName});
    return Saved();
}

bool PlayerAppearance::Select(PetData* pet) {
    if (!pet) return false;
    const std::string* name = FindName(_data.ownedPets, pet->petName);
    if (!name) return Refuse("PetData");
    if (_data.selectedPet == *name && _data.selectedEggId.empty()) return true;
    ClearEggSelection();
    _data.selectedPet = *name;
    EventBus::Instance().Publish(PlayerPetChangedEvent{.PetName = pet->petName});
    return Saved();
}

bool PlayerAppearance::SelectEgg(const std::string& eggId) {
    if (eggId.empty()) return false;
    if (eggId == _data.selectedEggId) return true;
    _data.selectedEggId = eggId;
    ClearPetSelection();
    EventBus::Instance().Publish(PlayerEggSelectionChangedEvent{.EggId = eggId});
    return Saved();
}

void PlayerAppearance::ClearEggSelection() { _data.selectedEggId.clear(); }
void PlayerAppearance::ClearPetSelection() { _data.selectedPet.clear(); }

void PlayerAppearance::EnsureDefaultSelections() {
    if (_data.selectedCharacter.empty()) {
        if (_data.unlockedCharacters.empty() && _catalog && !_catalog->Characters().empty())
            _data.unlockedCharacters.push_back(_catalog->Characters().front()->characterName);
        if (!_data.unlockedCharacters.empty()) _data.selectedCharacter = _data.unlockedCharacters.front();
    }
    // A profile of another version may name a character that this game doesn't have.
    auto known = std::ranges::find_if(_data.unlockedCharacters, [&](auto& name) { return GetCharacterData(name); });
    if (known != _data.unlockedCharacters.end() && !GetSelectedCharacterData()) _data.selectedCharacter = *known;
    else if (known == _data.unlockedCharacters.end() && _catalog && !_catalog->Characters().empty())
        _data.unlockedCharacters.push_back(_data.selectedCharacter = _catalog->Characters().front()->characterName);
    // Likewise, a pet or an egg that this game doesn't have makes room for another.
    auto hasPet = [&](const std::string& name) { return !name.empty() && (!_catalog || GetPetData(name)); };
    auto hasEgg = [&](const std::string& eggId) { return !eggId.empty() && (!_catalog || FindEggDefinition(eggId)); };
    if (!hasPet(_data.selectedPet)) ClearPetSelection();
    if (!hasEgg(_data.selectedEggId)) ClearEggSelection();
    if (_data.selectedPet.empty() && _data.selectedEggId.empty()) {
        auto pet = std::ranges::find_if(_data.ownedPets, hasPet);
        auto egg = std::ranges::find_if(_data.ownedEggs, [&](auto& e) { return hasEgg(e.eggId); });
        if (pet != _data.ownedPets.end()) _data.selectedPet = *pet;
        else if (egg != _data.ownedEggs.end()) _data.selectedEggId = egg->eggId;
    }
    Logger::LogInfo("[PlayerManager] EnsureDefaultSelections: Character='" + _data.selectedCharacter + "', Pet='" + _data.selectedPet + "'", Tags::Player);
}

const EggDefinitionSO* PlayerAppearance::FindEggDefinition(std::string_view eggId) const {
    if (!_catalog) return nullptr;
    for (PetData* pet : _catalog->Pets())
        if (pet->egg && EqualsIgnoreCase(pet->egg->eggId, eggId)) return pet->egg.get();
    return nullptr;
}
