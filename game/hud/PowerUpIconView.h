// One power-up on the HUD: its picture, how many are held, and how much of its time is over.
#pragma once
#include "engine/scene/component.h"

class Image;
class Sprite;
class Text;

class PowerUpIconView final : public Component {
public:
    void SetIcon(Sprite* sprite);
    void SetCount(int count);                             // one isn't worth a number
    void SetDuration(float total);                        // and all of it is left; 0: it isn't timed
    void SetTimeLeft(float timeLeft);
    void Describe(Fields& f);

private:
    Ref<Image> iconImage, fillImage;
    Ref<Text> countText, timerText;
    Color timerNormalColor, timerLowColor{1, 0, 0, 1};
    float timerLowThreshold = 2;
    float _totalDuration = 0;
};
