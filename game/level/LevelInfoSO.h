// A level as the menus list it: its identity, price and look there, and what it is made of.
#pragma once
#include "game/economy/PricedAsset.h"

class LevelConfigSO;
class LevelStarConfigSO;

class LevelInfoSO : public PricedAsset {
public:
    std::string id, levelName;                            // levelName is the key of a text
    std::string goalKey;                                  // the key of the text that says what is new here. By default, it is levelName + "_GOAL"
    Ref<Sprite> icon;
    Ref<LevelConfigSO> levelConfig;
    Ref<LevelStarConfigSO> starConfig;                    // none: it gives no stars, and the next level follows at once
    Color color;

    const std::string& Id() const;                        // the asset's name where none is given
    const std::string& LevelName() const;
    // Text that names this level as the next one to unlock, with its price, or says that the player can afford it now. `unpaid`: what he
    // has earned in its currency and hasn't been paid yet.
    std::string AsGoal(int unpaid = 0) const;
    void OnValidate() override { if (goalKey.empty()) goalKey = levelName + "_GOAL"; }
    void Describe(Fields& f);
};

class LevelListSO : public Asset {
public:
    std::vector<Ref<LevelInfoSO>> levels;                 // the player's selected level is an index into it
    void Describe(Fields& f);
};
