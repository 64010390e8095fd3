// The terminal that the player hacks, and the lock that guards it. It reads the state of the hack every frame: the hack's own stage
// shows what to do, a bar the time left, and the lock's face how well it goes.
#pragma once
#include "engine/base/event.h"
#include "game/microgames/IMicroGame.h"
#include "game/player/PlayerInputHandler.h"
#include "game/ui/AnimatedUIScreen.h"

class CanvasGroup;
class Image;
class MicroGameStage;
class ParticleSystem;
class SkeletonGraphic;
class SoundEventSO;
class Text;
class UIDenyShake;

class MicroGameScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnOpen(const ScreenArgs& args) override;
    void Update() override;
    void Describe(Fields& f);

private:
    struct StageOfGame {
        std::string game;
        Ref<Template> stage;
        void Describe(Fields& f);
    };
    void CelebrateSteps();
    void ShowTexts();
    void ShowBar();
    void ShowAlarm();
    void ShowWarden();
    void ShowResult();
    Routine BurstOpen();
    void OnGesture(const GestureEvent& gesture);

    Ref<Text> instructionText, extraText;
    Ref<Image> background, frame, iconImage, progressBar, progressFill;
    Ref<GameObject> stageRoot;
    std::vector<StageOfGame> stages;                      // a game without one shows only its texts

    Ref<SkeletonGraphic> warden;
    Ref<ParticleSystem> sparks;                           // they fly from the device at a right touch
    Ref<CanvasGroup> device;                              // everything that bursts open after a win
    Ref<UIDenyShake> shake;                               // it shakes the device at a wrong touch
    std::vector<Ref<Image>> beacons;                      // they flash when time runs out, with the frame
    float alarmFrom = 0.45f;                              // share of the time left at which the alarm begins
    Vec2 alarmPace{1.5f, 3};                              // flashes a second: when the alarm begins, and at the end
    Color alarmColor, winColor;
    Ref<GameObject> winEffect, loseEffect;
    Ref<SoundEventSO> startSound, touchSound, wrongSound, alarmSound, winSound, loseSound;

    std::shared_ptr<const IMicroGame> _game;
    Ref<MicroGameStage> _stage;
    int _done = 0;                                        // the number of steps that are done
    double _steppedAt = 0;                                // unscaled time at which the last of them was done
    float _touched = 0;                                   // it is 1 at a touch, and then fades
    float _flash = 0;                                     // it is 1 at a flash of the alarm, and then fades
    bool _waited = false, _over = false;
    RoutineHandle _burst;
    Color _frameColor, _beaconColor, _backgroundColor, _barColor, _fillColor;   // as authored: the next hack may open while the last one closes
    Subscriptions _heard;
};
