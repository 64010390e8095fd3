// One changed rule as a picture, on a ground that tells whether it is good or bad for the player.
#pragma once
#include "engine/scene/component.h"

class GameObject;
class GameplayModifierSO;
class Image;
class Sprite;
class Text;

class ModifierIconView final : public Component {
public:
    void Setup(const GameplayModifierSO* modifier);
    static void Show(GameObject& icon, const GameplayModifierSO& modifier);   // also on an icon without a view, which is only a picture
    void Describe(Fields& f);

private:
    Ref<Image> background, icon;
    Ref<Text> nameText;                                   // none: it is only a picture
    Ref<Sprite> positiveBackground, negativeBackground, neutralBackground;
};
