#include "game/run/IntroSequence.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/player/PlayerVfxController.h"

static constexpr float ShortestIntro = 0.1f, DissolveWhenSkipped = 0.1f;

void IntroSettingsSO::OnValidate() {
    duration = std::max(ShortestIntro, duration);
    delay = std::max(0.f, delay);
    dissolveDelay = std::max(0.f, dissolveDelay);
    if (curve.Empty()) curve = Curve::EaseInOut();
}

void IntroSequence::Play(float endZ, PlayerVfxController* playerVfx, std::function<void()> onComplete) {
    if (!settings) Logger::LogWarning("[IntroSequence] No settings assigned.", Tags::System);
    else {
        _playerVfx = playerVfx;
        if (playerVfx && settings->enablePlayerDissolve) playerVfx->SetDissolveAmount(1);
        const IntroSettingsSO& s = *settings;
        if (s.enabled) return Play(s.startZ, endZ, s.duration, s.curve, s.useUnscaledTime, s.delay, std::move(onComplete));
        if (playerVfx && s.enablePlayerDissolve) playerVfx->DissolveIn(s.dissolveDuration);
    }
    if (onComplete) onComplete();
}

void IntroSequence::Play(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay,
                         std::function<void()> onComplete) {
    Stop();
    Move(startZ, endZ, duration, curve, useUnscaledTime, delay, std::move(onComplete));
}

void IntroSequence::OnSetOff() {
    OnIntroStarted();
    if (settings) PlaySfx(settings->introSound.get());
    TryDissolve();
}

void IntroSequence::OnArrived() {
    if (settings && !_dissolveTriggered) Dissolve(settings->dissolveDuration);
    OnIntroCompleted();
}

void IntroSequence::Skip() {
    if (!IsPlaying()) return;
    if (!_dissolveTriggered) Dissolve(DissolveWhenSkipped);
    OnIntroSkipped();
    SkipMoving();
}

void IntroSequence::Stop() {
    StopMoving();
    _dissolveTriggered = false;
}

// ---- the character ----

void IntroSequence::TryDissolve() {
    if (_dissolveTriggered || !settings || _elapsed < settings->dissolveDelay) return;
    Dissolve(settings->dissolveDuration);
}

void IntroSequence::Dissolve(float duration) {
    if (!settings || !settings->enablePlayerDissolve || !_playerVfx) return;
    _dissolveTriggered = true;
    OnDissolveStarted();
    _playerVfx->DissolveIn(duration);
}

void IntroSequence::Describe(Fields& f) {
    CameraSequence::Describe(f);
    FIELDS(settings);
    SHOW(_dissolveTriggered);
}
COMPONENT(IntroSequence)

void IntroSettingsSO::Describe(Fields& f) {
    FIELDS(enabled, startZ, duration, delay, curve, useUnscaledTime, introSound, enablePlayerDissolve, dissolveDelay, dissolveDuration);
}
ASSET(IntroSettingsSO)
