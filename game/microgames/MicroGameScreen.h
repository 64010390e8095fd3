// The terminal that one breaks into, and the lock that guards it. Shown with a hack, it asks it every frame how it stands: the
// hack's own stage shows what to do, a bar how much time is left, and the lock what it thinks of it.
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
    void OnOpen(const ScreenArgs& args) override;
    void Update() override;
    void Describe(Fields& f);

private:
    struct StageOfGame {
        std::string game;
        Ref<Template> stage;
        void Describe(Fields& f);
    };
    int StepsDone() const;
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
    std::vector<StageOfGame> stages;                      // a game without one is played by its texts

    Ref<SkeletonGraphic> warden;
    Ref<ParticleSystem> sparks;                           // fly from it at a right touch
    Ref<CanvasGroup> device;                              // all that bursts open in the end
    Ref<UIDenyShake> shake;                               // at a wrong touch
    std::vector<Ref<Image>> beacons;                      // they flash when time runs out, with the frame
    float alarmFrom = 0.45f;                              // part of the time that is left then
    Vec2 alarmPace{1.5f, 3};                              // flashes a second, from then to the end
    Color alarmColor, winColor;
    Ref<GameObject> winEffect, loseEffect;
    Ref<SoundEventSO> startSound, touchSound, wrongSound, alarmSound, winSound, loseSound;

    std::shared_ptr<const IMicroGame> _game;
    Ref<MicroGameStage> _stage;
    double _openedAt = 0;                                 // real time
    int _done = 0;                                        // steps, in the last frame
    float _touched = 0;                                   // 1 at a touch, then fading
    float _flash = 0;                                     // the same for the alarm
    bool _waited = false, _over = false;
    Color _frameColor, _beaconColor;
    Subscriptions _heard;
};
