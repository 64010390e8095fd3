// A character that can be played, as lists, the store and the profile know it. What it looks like is loaded when it is
// shown: see CharacterAssetLoader.
#pragma once
#include "game/economy/PricedAsset.h"

class CharacterVisualsSO;

class CharacterData final : public PricedAsset {
public:
    std::string characterName;                            // the key in the profile, which is case-insensitive
    std::string nameKey;                                  // the key of the name that players read. If empty, they read characterName
    Ref<Sprite> icon;
    std::string visualsResourcePath;                      // the name of its CharacterVisualsSO

    std::string DisplayName() const;
    CharacterVisualsSO* Visuals() const;                  // nullptr unless they are the ones that are loaded now
    void TellMissingVisuals() const;
    void Describe(Fields& f);
};

class CharacterListSO final : public Asset {
public:
    std::vector<Ref<CharacterData>> characters;
    void Describe(Fields& f);
};
