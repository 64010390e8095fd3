// One line of a card: what it changes, with a green arrow up for a gift and a red arrow down for a risk.
#pragma once
#include "engine/scene/component.h"

class GameplayModifierSO;
class Image;
class Text;
enum class ModifierSentiment : int;

class ModifierEntryComponent final : public Component {
public:
    Ref<Image> ActiveArrowImage;                          // the arrow that is seen
    ModifierSentiment CurrentSentiment{};
    Text* DescriptionText() const { return descriptionText.get(); }

    void SetModifier(const GameplayModifierSO* modifier, Color boostColor, Color riskColor);
    void PlayArrowPunch(float punchScale, float duration);
    void Describe(Fields& f);
private:
    Ref<Text> descriptionText;
    Ref<Image> boostArrowImage, riskArrowImage;
};
