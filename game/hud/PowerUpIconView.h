// One power-up on the HUD: its picture, how many are held, and the time left.
#pragma once
#include "engine/scene/component.h"

class Image;
class Sprite;
class Text;

class PowerUpIconView final : public Component {
public:
    void SetIcon(Sprite* sprite);
    void SetCount(int count);                             // 1 isn't shown
    void SetDuration(float total);                        // also resets the time left to it; 0: not timed
    void SetTimeLeft(float timeLeft);
    void Describe(Fields& f);

private:
    Ref<Image> iconImage, fillImage;
    Ref<Text> countText, timerText;
    Color timerNormalColor, timerLowColor{1, 0, 0, 1};
    float timerLowThreshold = 2;
    float _totalDuration = 0;
};
