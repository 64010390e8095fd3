#include "game/player/ProvisionalCharacterView.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/run/GameplayManager.h"

//                                                       lean  back  front  hips
const ProvisionalCharacterView::Pose
    ProvisionalCharacterView::Idle =                    {   0,   -4,    4, 0.70f},
    ProvisionalCharacterView::Run =                     { -10,    0,    0, 0.70f},
    ProvisionalCharacterView::Jump =                    {  -6,  -50,   60, 0.72f},
    ProvisionalCharacterView::Fall =                    {   8,  -30,   25, 0.74f},
    ProvisionalCharacterView::Slide =                   {  68,   80,  100, 0.20f},
    ProvisionalCharacterView::Dash =                    { -50,  -75,  -60, 0.66f};
static constexpr float PoseSpeed = 22;                    // per second
static constexpr float StrideLength = 2.6f, StrideAngle = 45, LegLength = 0.7f;   // units of ground for both legs, degrees, units

void ProvisionalCharacterView::Describe(Fields& f) { FIELDS(torso, backLeg, frontLeg); }
COMPONENT(ProvisionalCharacterView)

void ProvisionalCharacterView::Awake() {
    std::vector<SpriteRenderer*> sprites;
    gameObject->GetComponentsInChildren(sprites);
    for (auto* s : sprites) {
        _sprites.push_back(s);
        _colors.push_back(s->color);
    }
    _now = *_pose;
}

void ProvisionalCharacterView::SetIsSliding(bool sliding) {
    if (sliding) _pose = &Slide;
    else if (_pose == &Slide) _pose = &Run;
}

void ProvisionalCharacterView::SetYVelocity(float yVelocity) {
    if (_pose == &Jump && yVelocity < 0) _pose = &Fall;
}

void ProvisionalCharacterView::LateUpdate() {
    float part = Clamp01(PoseSpeed * Time::deltaTime);
    _now.lean = Lerp(_now.lean, _pose->lean, part);
    _now.backLeg = Lerp(_now.backLeg, _pose->backLeg, part);
    _now.frontLeg = Lerp(_now.frontLeg, _pose->frontLeg, part);
    _now.height = Lerp(_now.height, _pose->height, part);

    float speed = GameplayManager::Instance ? GameplayManager::Instance->GlobalMoveSpeed() : 0;
    _stride = std::fmod(_stride + speed * Time::deltaTime / StrideLength * 2 * Pi, 2 * Pi);
    float swing = _pose == &Run ? StrideAngle * std::sin(_stride) : 0;
    float hips = _now.height - LegLength * (1 - std::cos(swing * DegToRad));   // the feet stay down

    torso->SetLocalPosition({0, hips});
    torso->SetLocalRotation(Quat::Angle(_now.lean));
    for (auto [leg, angle] : {std::pair(&backLeg, _now.backLeg - swing), std::pair(&frontLeg, _now.frontLeg + swing)}) {
        (*leg)->SetLocalPosition({0, hips});
        (*leg)->SetLocalRotation(Quat::Angle(angle));
    }
}

// ---- hits ----

void ProvisionalCharacterView::Paint(Color tint) {
    for (size_t i = 0; i < _sprites.size(); i++) _sprites[i]->color = _colors[i] * tint;
}

void ProvisionalCharacterView::Flash(const FlashEffectConfigSO*) { StartRoutine(FlashOnce()); }

Routine ProvisionalCharacterView::FlashOnce() {
    Paint({1, 0.2f, 0.3f});
    co_await Seconds(0.12f);
    if (!_blink) Paint({});
}

void ProvisionalCharacterView::StartAlphaBlink(float duration, float blinkAlpha, float interval) {
    StopRoutine(_blink);
    _blink = StartRoutine(BlinkFor(duration, blinkAlpha, interval));
}

void ProvisionalCharacterView::StopAlphaBlinkImmediate() {
    StopRoutine(_blink);
    Paint({});
}

Routine ProvisionalCharacterView::BlinkFor(float duration, float alpha, float interval) {
    double end = Time::time + duration;
    for (bool faint = true; Time::time < end; faint = !faint) {
        Paint(Color().WithAlpha(faint ? alpha : 1));
        co_await Seconds(interval);
    }
    Paint({});
}
