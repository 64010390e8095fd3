// The panel on which a hack is played. Shown with the game, it asks it every frame how it stands: a hand does what the player
// should do, lamps tell how far he is, and a bar how much time is left or where the marker runs.
#pragma once
#include "engine/base/event.h"
#include "game/microgames/IMicroGame.h"
#include "game/player/PlayerInputHandler.h"
#include "game/ui/AnimatedUIScreen.h"

class Image;
class MicroGameLamp;
class SoundEventSO;
class Text;

class MicroGameScreen final : public AnimatedUIScreen {
public:
    void OnOpen(const ScreenArgs& args) override;
    void Update() override;
    void Describe(Fields& f);

private:
    void ShowTexts();
    void ShowBar();
    void ShowHand(const MicroGamePicture& picture);
    void ShowResult();
    void OnGesture(const GestureEvent&);

    Ref<Text> instructionText, extraText;
    Ref<Image> background, frame, iconImage;
    Ref<GameObject> steps;                                // gets a lamp for each
    Ref<Template> lampTemplate;

    Ref<Image> hand, way, ring, eye;                      // `way`: an arrow along which the hand moves; `ring`: where it taps; `eye`: only watch
    Color readyColor, waitingColor, winColor, loseColor;
    float tapsPerSecond = 2, swipesPerSecond = 1.2f, swipeLength = 220;

    Ref<Image> progressBar, progressFill, zone, marker;   // the marker runs where there is a zone; else the bar fills
    Ref<GameObject> winMark, loseMark;
    Ref<SoundEventSO> startSound, touchSound, winSound, loseSound;

    std::shared_ptr<const IMicroGame> _game;
    std::vector<Ref<MicroGameLamp>> _lamps;
    float _seconds = 0;                                   // since the game began
    float _touched = 0;                                   // 1 at a touch, then fading
    bool _over = false;
    Color _frameColor;
    Subscriptions _heard;
};
