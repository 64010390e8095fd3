// A level as the menus list it: its identity, price and stars, and what it is made of.
#pragma once
#include "engine/draw/sprite.h"

class CurrencyTypeSO;
class LevelConfigSO;

class LevelInfoSO : public Asset {
public:
    std::string id, levelName;
    Ref<Sprite> icon;
    int cost = 0;                                         // 0 or less: free
    Ref<CurrencyTypeSO> currencyType;                     // none: coins
    Ref<LevelConfigSO> levelConfig;
    Color color;                                          // in the menus

    const std::string& Id() const;                        // the asset's name where none is given
    const std::string& LevelName() const;
    bool IsFree() const { return cost <= 0; }
    void Describe(Fields& f);
};

class LevelListSO : public Asset {
public:
    std::vector<Ref<LevelInfoSO>> levels;                 // the player's selected level is an index into it
    void Describe(Fields& f);
};
