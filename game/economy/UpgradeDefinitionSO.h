// Permanent improvements that the player buys. The profile keeps a level for each, by its id.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"

class UpgradeDefinitionSO final : public Asset {
public:
    std::string upgradeId;
    int maxLevel = 0;                                     // 0: unlimited
    float maxEffect = 1;                                  // the effect at the highest level. For an endless upgrade, it is the effect at level 10
    Curve scalingCurve = Curve::Linear();                 // from level to effect, both as 0 to 1. Has no effect in the game, where every level adds the same
    std::string effectKey;                                // the key of the text that names the effect, such as "+{0:P0} coins"

    bool IsUnlimited() const { return maxLevel <= 0; }
    float EffectPerLevel() const;
    float GetEffectValue(int level) const;                // the effect of that level on the curve
    float GetMultiplier(int level) const { return 1 + GetEffectValue(level); }

    std::string EffectInWords(int levels) const;          // what so many levels bring: "+40% coins"; empty without a text

    static std::string Normalize(std::string_view id);    // the form in which ids are stored and compared
    void OnValidate() override;
    void Describe(Fields& f);
};

class UpgradeCatalogSO final : public Asset {
public:
    std::vector<Ref<UpgradeDefinitionSO>> items;

    UpgradeDefinitionSO* GetById(std::string_view upgradeId) const;   // nullptr when there is none
    UpgradeDefinitionSO* GetByIndex(int index) const;
    int GetIndex(std::string_view upgradeId) const;       // -1 when there is none
    std::vector<UpgradeDefinitionSO*> Items() const;      // all upgrades without missing ones
    std::vector<UpgradeDefinitionSO*> GetCapped() const;
    std::vector<UpgradeDefinitionSO*> GetUnlimited() const;
    int Count() const { return int(items.size()); }       // missing ones included
    void Describe(Fields& f);
};
