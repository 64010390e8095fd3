// A label on products, by which the store groups them.
#pragma once
#include "engine/draw/sprite.h"
#include "engine/scene/assets.h"

class ShopTagSO final : public Asset {
public:
    std::string tagId;                                    // without one: its asset's name
    std::string localizationKey;                          // without one: "SHOP_TAG_" and its id
    Ref<Sprite> icon;
    Color tagColor{1, 1, 1, 1};                           // has no effect: nothing reads it
    void OnValidate() override;
    void Describe(Fields& f);
};
