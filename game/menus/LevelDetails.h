// What there is to know of the selected level: its name, its goal, how to get its stars, and its price while it is locked.
#pragma once
#include "engine/scene/component.h"

class GameObject;
class Image;
class LevelInfoSO;
class PriceTag;
class Text;

class LevelDetails final : public Component {
public:
    void Show(int index, const LevelInfoSO& level);
    void Describe(Fields& f);
private:
    void ShowConditions(const LevelInfoSO& level);

    Ref<Text> numberText, levelNameText, goalText;
    Ref<PriceTag> priceText;
    std::vector<Ref<GameObject>> conditions;              // one below the other, each with an icon and a text
    Ref<GameObject> noStarsNote;                          // stands in their place while the chosen mode gives no stars
};
