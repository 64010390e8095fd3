// A row of a mode's card: the name of a statistic, its value, and optionally a bar towards its maximum.
#pragma once
#include "engine/scene/component.h"

class GameModeCardPaletteSO;
class Image;
class Sprite;
class Text;

struct ModeStatData {
    std::string Label, Value;
    float FillAmount = -1;                                // below 0: no bar
    Ref<Sprite> Icon;
};

class ModeStatRow final : public Component {
public:
    void Setup(const ModeStatData& stat);
    void ApplyPalette(const GameModeCardPaletteSO& palette);
    void Describe(Fields& f);
private:
    Ref<Text> labelText, valueText;
    Ref<Image> progressFill, progressBackground, iconImage;
    Ref<GameObject> progressBarRoot;
};
