// One look of a character or pet.
#pragma once
#include "game/economy/PricedAsset.h"

class SkinData final : public PricedAsset {
public:
    std::string skinName;                                 // the name in the skeleton, and the key in the profile
    std::string nameKey;                                  // the key of the name that players read. If empty, they read skinName
    Ref<Sprite> icon;

    const std::string& SkinName() const { return skinName.empty() ? name : skinName; }
    std::string DisplayName() const;
    void Describe(Fields& f);
};

class ISkinnableView {
public:
    virtual ~ISkinnableView() = default;
    virtual void SetSkin(const SkinData* skin) = 0;
};
