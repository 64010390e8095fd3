// One condition of a star on the level-complete screen: what was asked for, how it went, and whether the star was earned.
#pragma once
#include "engine/scene/component.h"

class Image;
class Sprite;
class StarConditionSO;
class Text;
struct LevelRunStarContext;

class LevelCompleteObjectiveRow final : public Component {
public:
    void Setup(const StarConditionSO* condition, const LevelRunStarContext& context, bool passed);
    void Describe(Fields& f);
private:
    Ref<Image> conditionIcon, checkmarkIcon;
    Ref<Text> titleText, detailText;
    Ref<Sprite> checkPassSprite, checkFailSprite;
    Color passColor{0, 1, 1, 1}, failColor{0, 1, 1, 1};
};
