// The game's own ad: a picture that stays until its countdown ends or the player closes it. On real time.
#pragma once
#include "game/ads/IAdsService.h"
#include "game/ui/AnimatedUIScreen.h"

class Button;
class Image;
class Text;

class AdvertScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnOpen(const ScreenArgs& args) override;         // `args` is the Answer<AdClosed> that is given when the screen closes
    void OnHide(const ScreenArgs& args) override;
    void Update() override;
    void Describe(Fields& f);

private:
    void Skip() { End(false); }
    void End(bool watched);

    Ref<Text> timerText;
    Ref<Image> timerFillImage;
    Ref<Button> skipButton;
    float duration = 5;

    Answer<AdClosed> _closed;
    float _timeRemaining = 0;
};
