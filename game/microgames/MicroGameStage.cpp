#include "game/microgames/MicroGameStage.h"
#include "engine/skeleton/graphic.h"
#include "engine/ui/image.h"
#include "game/core/Pulse.h"
#include "game/microgames/MicroGameLamp.h"
#include "game/microgames/TimingGames.h"
#include "game/player/SpineAnimator.h"
#include "game/ui/StandIn.h"
#include "game/uifx/Motion.h"

using Sign = MicroGamePicture::Sign;

COMPONENT(MicroGameStage)
void MicroGameStage::Describe(Fields& f) { FIELDS(steps, lampTemplate, hand, way, aims, eye, button, zone, marker, charge, waitingColor); }

static constexpr Vec2 BesideSign{0.62f, 0.3f};            // where the finger touches a lamp, so that one still reads it
static constexpr Vec2 BeforeLamp{-0.5f, 0.5f};            // the middle of a swipe that leads to it
static constexpr float HandPace = 14;                     // how fast the hand follows, per second
static constexpr Vec3 Pressed{1.04f, 0.78f, 1};
static constexpr float PressTime = 0.06f;                 // seconds each way

void MicroGameStage::Begin(const IMicroGame& game) {
    StandInFor(gameObject, steps, hand);
    if (lampTemplate)
        for (int i = game.GetPicture().steps; i > 0; i--)
            _lamps.push_back(Instantiate(lampTemplate.get(), steps.get())->GetOrAddComponent<MicroGameLamp>());
    Show(game);
}

void MicroGameStage::Show(const IMicroGame& game) {
    int lit = 0;
    for (size_t i = 0; i < _lamps.size(); i++) {
        MicroGamePicture::Step step = game.GetStep(int(i));
        _lamps[i]->Show(step);
        lit += step.lit;
    }
    ShowDial(game);
    if (!game.IsFinished()) return ShowHand(game.GetPicture(), lit);
    hand->gameObject->SetActive(false);
    if (eye) eye->SetActive(false);
}

void MicroGameStage::ShowDial(const IMicroGame& game) {
    float low = 0, high = 0, value = game.GetProgress01();
    auto* zoned = dynamic_cast<const ISuccessZoneProvider*>(&game);
    if (zone && zoned && zoned->TryGetZone(low, high)) zone->SetAnchors({Clamp01(low), 0}, {Clamp01(high), 1});
    if (marker) marker->SetAnchors(Vec2{value, 0.5f});
    if (charge) charge->fillAmount = value;
}

void MicroGameStage::ShowHand(const MicroGamePicture& picture, int next) {
    bool watches = picture.finger == Sign::None, leads = std::ranges::count(MicroGamePicture::Ways, picture.finger) > 0;
    if (eye) eye->SetActive(watches);
    if (way) {
        way->gameObject->SetActive(leads);
        way->gameObject->SetLocalRotation(Quat::Angle(MicroGameLamp::AngleOf(picture.finger)));
    }
    hand->gameObject->SetActive(!watches);
    if (watches) return;

    static const std::string moves[] = {"", "up", "down", "right", "left", "any", "tap", "hold", "let-go"}, wait = "wait";
    const std::string& move = picture.now ? moves[size_t(picture.finger)] : wait;
    SpineAnimator animator{hand.get()};
    if (animator.CurrentAnimation() != move) animator.Play(move, true);
    hand->color = picture.now ? Color() : waitingColor;

    auto follow = [&](Vec3 place) { hand->gameObject->SetPosition(Lerp(hand->gameObject->Position(), place, Following(HandPace))); };
    if (way && leads) follow(way->WorldPoint({0.5f, 0.5f}));
    else if (aims && next < int(_lamps.size())) follow(RectTransform::Of(_lamps[size_t(next)]->gameObject)->WorldPoint(leads ? BeforeLamp : BesideSign));
}

void MicroGameStage::Press() { if (button) StartRoutine(Pulse(button, {1, 1, 1}, Pressed, PressTime)); }
