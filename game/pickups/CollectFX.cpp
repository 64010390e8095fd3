#include "game/pickups/CollectFX.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/core/Tween.h"
#include "game/core/VfxSpawner.h"
#include <utility>

void CollectFX::Awake() { _spriteRenderer = GetComponentInChildren<SpriteRenderer>(true); }

void CollectFX::Play(CollectFXConfigSO* config, std::function<void()> onComplete) {
    if (!config) { if (onComplete) onComplete(); return; }
    Stop();
    _originalScale = gameObject->LocalScale();
    _pendingCallback = std::move(onComplete);
    _fxRoutine = StartRoutine(Run(config));
}

void CollectFX::PlayDefault(std::function<void()> onComplete) {
    static auto* squashAndPop = Assets::Create<CollectFXConfigSO>("SquashPop");
    Play(squashAndPop, std::move(onComplete));
}

void CollectFX::Stop() {
    _pendingCallback = nullptr;
    StopRoutine(_fxRoutine);
    _isPlaying = false;
    LetParticlesGo();
}

Routine CollectFX::Run(Ref<CollectFXConfigSO> config) {
    _isPlaying = true;
    if (config->startDelay > 0) co_await Seconds(config->startDelay);
    SpawnParticles(*config);
    switch (config->animationType) {
        case CollectAnimationType::None: break;
        case CollectAnimationType::SquashPop:
            co_await ScaleTo(_originalScale * config->squashUpScale, config->squashUpDuration);
            co_await ScaleTo(_originalScale * config->squashDownScale, config->squashDownDuration);
            co_await ShrinkFadeSpin(config);
            break;
        case CollectAnimationType::FloatAndFade: co_await FloatAndFade(config); break;
        case CollectAnimationType::ScalePunch:
            co_await ScaleTo(_originalScale * config->punchScale, config->punchDuration * 0.5f);
            co_await ShrinkFadeSpin(config);
            break;
        case CollectAnimationType::Custom: if (config->totalDuration > 0) co_await Seconds(config->totalDuration); break;
    }
    _isPlaying = false;
    LetParticlesGo();
    if (auto callback = std::exchange(_pendingCallback, nullptr)) callback();
}

Routine CollectFX::ScaleTo(Vec3 target, float duration) {
    Vec3 from = gameObject->LocalScale();
    auto step = [&](float t) { gameObject->SetLocalScale(Lerp(from, target, Clamp01(t))); };
    co_await TweenSteps(duration, step, false);
}

Routine CollectFX::ShrinkFadeSpin(Ref<CollectFXConfigSO> config) {
    Vec3 from = gameObject->LocalScale(), to = _originalScale * config->shrinkEndScale;
    float startAlpha = _spriteRenderer ? _spriteRenderer->color.a : 1;
    auto step = [&](float t) {
        t = Clamp01(t);
        gameObject->SetLocalScale(Lerp(from, to, Clamp01(Along(config->shrinkCurve, t))));
        if (config->fadeOutDuringShrink) SetAlpha(startAlpha * (1 - t));
        Spin(*config);
        if (config->floatUp) {
            float rise = config->floatDistance / config->shrinkDuration * Time::deltaTime * Along(config->floatCurve, t);
            gameObject->SetLocalPosition(gameObject->LocalPosition() + Vec3{0, rise});
        }
    };
    co_await TweenSteps(config->shrinkDuration, step, false);
    SetAlpha(0);
}

Routine CollectFX::FloatAndFade(Ref<CollectFXConfigSO> config) {
    Vec3 start = gameObject->LocalPosition();
    auto step = [&](float t) {
        t = Clamp01(t);
        gameObject->SetLocalPosition(start + Vec3{0, config->floatDistance * Clamp01(Along(config->floatCurve, t))});
        if (config->fadeOutDuringShrink) SetAlpha(1 - t);
        Spin(*config);
    };
    co_await TweenSteps(config->floatDuration, step, false);
    SetAlpha(0);
}

void CollectFX::Spin(const CollectFXConfigSO& config) {
    if (config.rotateWhileShrinking) gameObject->SetLocalRotation(gameObject->LocalRotation() * Quat::Angle(config.rotateSpeed * Time::deltaTime));
}

void CollectFX::SetAlpha(float alpha) { if (_spriteRenderer) _spriteRenderer->color.a = alpha; }

// ---- particles ----

void CollectFX::SpawnParticles(const CollectFXConfigSO& config) {
    GameObject* particles = PlayEffect(config.collectParticlePrefab.get(), gameObject->Position() + config.particleOffset);
    if (!particles || !config.particlesFollowObject) return;
    particles->SetParent(gameObject);
    _followingParticles = particles;
}

// So that they outlive the pickup.
void CollectFX::LetParticlesGo() {
    if (_followingParticles && _followingParticles->Parent() == gameObject) _followingParticles->SetParent(nullptr);
    _followingParticles = nullptr;
}

void CollectFX::Describe(Fields& f) { SHOW(_isPlaying); }
COMPONENT(CollectFX)

void CollectFXConfigSO::Describe(Fields& f) {
    FIELDS(animationType, startDelay, squashUpScale, squashUpDuration, squashDownScale, squashDownDuration, punchScale, punchDuration, totalDuration,
           shrinkDuration, shrinkEndScale, shrinkCurve, floatUp, floatDistance, floatDuration, floatCurve,
           fadeOutDuringShrink, rotateWhileShrinking, rotateSpeed, collectParticlePrefab, particleOffset, particlesFollowObject);
}
ASSET(CollectFXConfigSO)
