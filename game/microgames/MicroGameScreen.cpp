#include "game/microgames/MicroGameScreen.h"
#include "engine/base/time.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/microgames/MicroGameCatalogSO.h"
#include "game/microgames/MicroGameLamp.h"
#include "game/microgames/TimingGames.h"

using Sign = MicroGamePicture::Sign;

COMPONENT(MicroGameScreen)
void MicroGameScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(instructionText, extraText, background, frame, iconImage, steps, lampTemplate, hand, way, ring, eye, readyColor, waitingColor, winColor, loseColor,
           tapsPerSecond, swipesPerSecond, swipeLength, progressBar, progressFill, zone, marker, winMark, loseMark, startSound, touchSound, winSound, loseSound);
}

static constexpr float TouchGlow = 0.25f;                 // seconds for which the frame shines after a touch

void MicroGameScreen::OnOpen(const ScreenArgs& args) {
    auto* game = args.As<std::shared_ptr<const IMicroGame>>();
    if (!game) return;
    if (!_game) _frameColor = frame->color;
    _game = *game;
    _seconds = _touched = 0;
    _over = false;
    frame->color = _frameColor;
    winMark->SetActive(false);
    loseMark->SetActive(false);

    DestroyChildren(steps.get());
    _lamps.clear();
    for (int i = _game->GetPicture().steps; i > 0; i--)
        _lamps.push_back(Instantiate(lampTemplate.get(), steps.get())->GetComponent<MicroGameLamp>());

    const MicroGameUIProfile* profile = _game->UIProfile();
    customDuration = profile ? profile->customFadeTime : 0;
    if (profile) {
        background->color = profile->panelBackground;
        progressBar->color = profile->progressBg;
        progressFill->color = profile->progressFill;
        iconImage->sprite = profile->icon;
    }
    iconImage->gameObject->SetActive(profile && profile->showIcon && profile->icon);
    EventBus::Instance().Subscribe(_heard, this, &MicroGameScreen::OnGesture);
    PlaySfx(startSound.get());
    Update();
}

void MicroGameScreen::Update() {
    // Behind the pause menu nobody gets more time to look.
    IRun* run = IRun::Current();
    bool paused = run && run->State == GameplayState::Paused;
    panelRect->gameObject->SetActive(!paused);
    if (paused || !_game) return;

    _seconds += Time::unscaledDeltaTime;
    MicroGamePicture picture = _game->GetPicture();
    for (size_t i = 0; i < _lamps.size(); i++) _lamps[i]->Show(_game->GetStep(int(i)));
    ShowTexts();
    ShowBar();
    ShowHand(picture);
    if (_game->IsFinished()) return ShowResult();
    _touched = std::max(0.f, _touched - Time::unscaledDeltaTime / TouchGlow);
    frame->color = Lerp(_frameColor, Color(), _touched);
}

void MicroGameScreen::ShowTexts() {
    const MicroGameUIProfile* profile = _game->UIProfile();
    instructionText->text = !profile || profile->showInstruction ? _game->GetInstruction() : "";
    extraText->text = (profile ? profile->showExtraText : _game->NeedsExtra()) ? _game->GetExtra() : "";
}

void MicroGameScreen::ShowBar() {
    const MicroGameUIProfile* profile = _game->UIProfile();
    auto mode = profile && profile->forcedMode != MicroGameProgressMode::None ? profile->forcedMode : _game->GetProgressMode();
    progressBar->gameObject->SetActive(mode != MicroGameProgressMode::None && (!profile || profile->showProgressBar));

    float value = mode != MicroGameProgressMode::Steps ? _game->GetProgress01()
                                                       : float(_game->GetStepCurrent()) / float(std::max(1, _game->GetStepTotal()));
    value = Clamp01(value);
    auto* zoned = dynamic_cast<const ISuccessZoneProvider*>(_game.get());
    float low = 0, high = 0;
    bool hasZone = zoned && zoned->TryGetZone(low, high);
    zone->gameObject->SetActive(hasZone);
    marker->gameObject->SetActive(hasZone);
    progressFill->gameObject->SetActive(!hasZone);
    zone->Transform()->SetAnchors({Clamp01(low), 0}, {Clamp01(high), 1});
    marker->Transform()->SetAnchors(Vec2{value, 0.5f});
    progressFill->fillAmount = value;
    if (profile && !profile->progressGradient.Empty()) progressFill->color = profile->progressGradient.Evaluate(value);
}

// It taps or swipes as the player should, over and over. While it is too early it waits.
void MicroGameScreen::ShowHand(const MicroGamePicture& picture) {
    bool taps = picture.finger == Sign::Tap, swipes = picture.finger != Sign::None && !taps;
    bool plays = !_game->IsFinished();
    eye->gameObject->SetActive(plays && !taps && !swipes);
    hand->gameObject->SetActive(plays && (taps || swipes));
    ring->gameObject->SetActive(plays && taps);
    way->gameObject->SetActive(plays && swipes);
    hand->color = picture.now ? Color() : waitingColor;
    ring->color = picture.now ? readyColor : waitingColor;

    if (taps) {
        float beat = picture.now ? std::fmod(_seconds * tapsPerSecond, 1.f) : 0;
        float pressed = picture.now ? 1 - 0.16f * std::sin(beat * Pi) : 1, spread = 0.8f + 0.4f * beat;
        hand->Transform()->SetAnchoredPosition({});
        hand->gameObject->SetLocalScale({pressed, pressed, 1});
        ring->gameObject->SetLocalScale({spread, spread, 1});
    } else if (swipes) {
        float beats = _seconds * swipesPerSecond;
        Sign to = picture.finger == Sign::AnyWay ? MicroGamePicture::Ways[int(beats) % 4] : picture.finger;
        float angle = MicroGameLamp::AngleOf(to), there = Clamp01(std::fmod(beats, 1.f) * 1.4f);
        way->gameObject->SetLocalRotation(Quat::Angle(angle));
        hand->Transform()->SetAnchoredPosition(DirectionAt(angle) * (swipeLength * (there * (2 - there) - 0.5f)));
        hand->gameObject->SetLocalScale({1, 1, 1});
    }
}

void MicroGameScreen::ShowResult() {
    if (std::exchange(_over, true)) return;
    bool won = _game->Success();
    frame->color = won ? winColor : loseColor;
    (won ? winMark : loseMark)->SetActive(true);
    PlaySfx(won ? winSound.get() : loseSound.get());
}

void MicroGameScreen::OnGesture(const GestureEvent&) {
    if (!_game || _game->IsFinished()) return;
    _touched = 1;
    PlaySfx(touchSound.get());
}
