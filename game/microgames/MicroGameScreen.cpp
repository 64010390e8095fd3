#include "game/microgames/MicroGameScreen.h"
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "engine/skeleton/graphic.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/microgames/MicroGameCatalogSO.h"
#include "game/microgames/MicroGameStage.h"
#include "game/player/SpineAnimator.h"
#include "game/ui/StandIn.h"
#include "game/ui/UIAnimator.h"
#include "game/uifx/Motion.h"
#include "game/uifx/UIDenyShake.h"

COMPONENT(MicroGameScreen)
void MicroGameScreen::StageOfGame::Describe(Fields& f) { FIELDS(game, stage); }
void MicroGameScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(instructionText, extraText, background, frame, iconImage, progressBar, progressFill, stageRoot, stages, warden, sparks, device, shake, beacons, alarmFrom, alarmPace,
           alarmColor, winColor, winEffect, loseEffect, startSound, touchSound, wrongSound, alarmSound, winSound, loseSound);
}

static constexpr float TouchGlow = 0.25f;                 // seconds for which the frame shines after a touch
static constexpr int SparksOfTouch = 14;
static constexpr int Pried = 1;                           // animation track of the lock, on which its shackle opens
static constexpr float PryPace = 12;                      // per second
static constexpr float LockSprings = 0.4f, Burst = 0.3f;  // seconds from the win until the device bursts, and until it is gone
static constexpr float BurstSize = 1.5f;

void MicroGameScreen::Awake() {
    AnimatedUIScreen::Awake();
    StandInFor(gameObject, panelRect, instructionText, extraText, background, frame, iconImage, progressBar, progressFill, stageRoot, warden, sparks, device, shake,
               winEffect, loseEffect);
}

void MicroGameScreen::OnOpen(const ScreenArgs& args) {
    auto* game = args.As<std::shared_ptr<const IMicroGame>>();
    if (!game || !*game) return;
    if (!_game) {
        _frameColor = frame->color;
        _beaconColor = beacons.empty() ? Color() : beacons[0]->color;
        _backgroundColor = background->color;
        _barColor = progressBar->color;
        _fillColor = progressFill->color;
    }
    _game = *game;
    _done = _game->StepsDone();                           // what is lit from the start is no success of the player
    _touched = _flash = 0;
    _waited = _over = false;
    StopRoutine(_burst);                                  // the last device may still be bursting
    warden->state.Clear();
    device->gameObject->SetLocalScale({1, 1, 1});
    device->alpha = 1;
    winEffect->SetActive(false);
    loseEffect->SetActive(false);

    DestroyChildren(stageRoot.get());
    _stage = nullptr;
    for (auto& [id, stage] : stages) if (id == _game->Id() && stage) _stage = Instantiate(stage.get(), stageRoot.get())->GetComponent<MicroGameStage>();
    if (_stage) _stage->Begin(*_game);

    const MicroGameUIProfile* profile = _game->UIProfile();
    customDuration = profile ? profile->customFadeTime : 0;
    background->color = profile ? profile->panelBackground : _backgroundColor;
    progressBar->color = profile ? profile->progressBg : _barColor;
    progressFill->color = profile ? profile->progressFill : _fillColor;
    if (profile) iconImage->sprite = profile->icon;
    iconImage->gameObject->SetActive(profile && profile->showIcon && profile->icon);
    EventBus::Instance().Subscribe(_heard, this, &MicroGameScreen::OnGesture);
    PlaySfx(startSound.get());
    Update();
}

void MicroGameScreen::Update() {
    // Hidden while the game is paused, so that a pause gives no extra time to look.
    IRun* run = IRun::Current();
    bool paused = run && run->State == GameplayState::Paused;
    panelRect->gameObject->SetActive(!paused);
    if (paused || !_game) return;

    if (_stage) _stage->Show(*_game);
    ShowTexts();
    ShowBar();
    if (_game->IsFinished()) return ShowResult();
    CelebrateSteps();
    ShowAlarm();
    ShowWarden();
    _touched = std::max(0.f, _touched - Time::unscaledDeltaTime / TouchGlow);
    frame->color = Lerp(Lerp(_frameColor, alarmColor, _flash), Color(), _touched);
}

void MicroGameScreen::ShowTexts() {
    const MicroGameUIProfile* profile = _game->UIProfile();
    instructionText->text = !profile || profile->showInstruction ? _game->GetInstruction() : "";
    extraText->text = (profile ? profile->showExtraText : _game->NeedsExtra()) ? _game->GetExtra() : "";
}

// If the stage has a dial for the game's progress, the bar shows the time left.
void MicroGameScreen::ShowBar() {
    const MicroGameUIProfile* profile = _game->UIProfile();
    auto mode = profile && profile->forcedMode != MicroGameProgressMode::None ? profile->forcedMode : _game->GetProgressMode();
    progressBar->gameObject->SetActive(mode != MicroGameProgressMode::None && (!profile || profile->showProgressBar));

    float value = _stage && _stage->HasDial() ? _game->TimeLeft01() : _game->GetProgress01();
    if (mode == MicroGameProgressMode::Steps) value = float(_game->GetStepCurrent()) / float(std::max(1, _game->GetStepTotal()));
    progressFill->fillAmount = Clamp01(value);
    if (profile && !profile->progressGradient.Empty()) progressFill->color = profile->progressGradient.Evaluate(progressFill->fillAmount);
}

// Flashes faster and faster as time runs out.
void MicroGameScreen::ShowAlarm() {
    float urgency = 1 - _game->TimeLeft01() / alarmFrom;
    if (urgency > 0 && (_flash -= Time::unscaledDeltaTime * Lerp(alarmPace.x, alarmPace.y, urgency)) <= 0) {
        _flash = 1;
        PlaySfx(alarmSound.get());
    }
    for (auto& beacon : beacons) beacon->color = Lerp(_beaconColor, alarmColor, _flash);
}

// The lock looks worried when the awaited moment comes or half the steps are done; its shackle opens with the progress.
void MicroGameScreen::ShowWarden() {
    MicroGamePicture picture = _game->GetPicture();
    const bool isDue = picture.now && picture.finger != MicroGamePicture::Sign::Hold;   // who holds waits, too
    _waited |= !isDue;
    bool worried = isDue && (_waited || (picture.steps > 1 && _done * 2 >= picture.steps));

    SpineAnimator lock{warden.get()};
    const std::string &mood = worried ? "worried" : "proud", &now = lock.CurrentAnimation();
    if (now != mood && (now.empty() || now == "worried" || now == "proud")) lock.Play(mood, true);
    TrackEntry* pried = warden->state.Current(Pried);
    if (!pried && (pried = lock.Play("pried", true, Pried))) pried->alpha = 0;
    if (pried && picture.steps) pried->alpha = Lerp(pried->alpha, float(_done) / float(picture.steps), Following(PryPace));
}

void MicroGameScreen::OnGesture(const GestureEvent& gesture) {
    if (!_game || _game->IsFinished() || !_game->IsMeant(gesture.began)) return;
    CelebrateSteps();
    if (_steppedAt >= gesture.began) return;              // it made a step, so it was right
    SpineAnimator{warden.get()}.PlayThen("denies", "proud");
    PlaySfx(wrongSound.get());
    shake->Play();
}

void MicroGameScreen::CelebrateSteps() {
    const int before = std::exchange(_done, _game->StepsDone());
    if (_done <= before) return;
    _steppedAt = Time::unscaledTime;
    SpineAnimator{warden.get()}.PlayThen("hit", "proud");
    PlaySfx(touchSound.get());
    _touched = 1;
    sparks->Emit(SparksOfTouch);
    if (_stage) _stage->Press();
}

void MicroGameScreen::ShowResult() {
    if (std::exchange(_over, true)) return;
    bool won = _game->Success();
    frame->color = won ? winColor : alarmColor;
    for (auto& beacon : beacons) beacon->color = frame->color;
    (won ? winEffect : loseEffect)->SetActive(true);
    PlaySfx(won ? winSound.get() : loseSound.get());
    warden->state.Clear(Pried);
    SpineAnimator{warden.get()}.Play(won ? "beaten" : "laughing", !won);
    if (won) _burst = StartRoutine(BurstOpen());
    else shake->Play();
}

Routine MicroGameScreen::BurstOpen() {
    co_await RealSeconds(LockSprings);
    co_await UIAnimator::AnimateFadeScale(device.get(), RectTransform::Need(device->gameObject), 1, BurstSize, 1, 0, Burst);
}
