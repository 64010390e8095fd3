#include "game/pickups/CollectableBase.h"
#include "engine/draw/sprite.h"
#include "engine/physics/body.h"
#include "engine/scene/animator.h"
#include "engine/sound/sound.h"
#include "game/core/Logger.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/level/ObjectMover.h"
#include "game/pickups/BurstMotion.h"
#include "game/pickups/CollectFX.h"
#include "game/pickups/MagnetMovement.h"
#include "game/ui/AnimatorExtensions.h"

namespace {
constexpr float FloatDuration = 0.5f;                     // seconds that a pickup without an effect of its own floats
constexpr float FloatDistance = 3.5f;                     // world units
}

// ---- life ----

void CollectableBase::Awake() {
    _collider = GetComponent<Collider>();
    _rigidbody = GetComponent<Body>();
    _burstMotion = GetComponent<BurstMotion>();
    _collectFX = GetComponent<CollectFX>();
    _magnetMovement = GetComponent<MagnetMovement>();
    _spriteRenderer = GetComponentInChildren<SpriteRenderer>(true);
    if (_collider) _collider->isTrigger = true;
    audioSource = GetComponent<AudioSource>();
    if (!animator && useAnimator) animator = GetComponent<Animator>();
    if (animator) animator->OnStateExit.Add(this, &CollectableBase::OnAnimatorStateExit);
}

void CollectableBase::OnEnable() { ResetToActiveState(); }

void CollectableBase::ResetToActiveState() {
    collected = false;
    if (!useAnimator || !animator) return;
    for (const char* trigger : {"Collect", "Disappear"}) AnimatorExtensions::ResetTriggerSafe(animator.get(), trigger);
}

void CollectableBase::OnSpawn() {
    gameObject->SetLocalScale({1, 1, 1});
    gameObject->SetLocalRotation({});
    if (useAnimator && animator) animator->Rebind();
}

void CollectableBase::OnDespawn() {
    collected = false;
    DisableMagnet();
    StopAllRoutines();
    if (_burstMotion) _burstMotion->Stop();
    if (_collectFX) _collectFX->Stop();
}

void CollectableBase::ReturnToPool() {
    OnDespawn();
    if (!ReturnPooled(_poolPrefab.get(), gameObject)) gameObject->SetActive(false);
}

// ---- being taken ----

void CollectableBase::OnTriggerEnter(Collider& other) {
    GameObject* player = TouchingPlayer(other);
    if (player && CanCollect(player)) Collect(player);
}

bool CollectableBase::CanCollect(GameObject*) const { return !collected && (!_burstMotion || _burstMotion->CanBeCollected()); }

void CollectableBase::Collect(GameObject* collector) {
    if (!CanCollect(collector)) return;
    collected = true;
    DisableMagnet();
    if (_burstMotion) _burstMotion->Stop();
    if (auto path = GetComponent<ObjectMover>()) path->Stop();
    PlaySfx(CollectSoundEvent());
    PlayCollectFX();
}

void CollectableBase::PlayCollectFX() {
    if (!_collectFX) _collectFX = gameObject->GetOrAddComponent<CollectFX>();
    if (collectFXConfig) _collectFX->Play(collectFXConfig.get(), [this] { OnCollected(); });
    else StartRoutine(FloatAndFade(FloatDuration, FloatDistance));
}

Routine CollectableBase::FloatAndFade(float duration, float distance) {
    if (!_spriteRenderer) { OnCollected(); co_return; }
    Vec3 start = gameObject->Position();
    float startAlpha = _spriteRenderer->color.a;
    auto step = [&](float t) {
        t = Clamp01(t);
        gameObject->SetPosition(start + Vec3{0, distance * t});
        SetAlpha(startAlpha * (1 - t));
    };
    co_await TweenSteps(duration, step, false);
    SetAlpha(startAlpha);
    OnCollected();
}

void CollectableBase::OnCollected() { if (gameObject->ActiveInHierarchy()) ReturnToPool(); }

void CollectableBase::OnAnimatorStateExit(const AnimatorState& state) {
    if (state.onExit != "DestroyOnExit") return;
    if (Logger::IsInfoEnabled()) Logger::LogInfo("DestroyOnExit triggered for " + animator->gameObject->name);
    OnCollected();
}

void CollectableBase::SetAlpha(float alpha) { if (_spriteRenderer) _spriteRenderer->color.a = alpha; }

// ---- being pulled and thrown ----

void CollectableBase::StartMagnet(GameObject* target, float speed) {
    if (IsInBurstMotion()) return _burstMotion->StartMagnet(target, speed);
    if (!_magnetMovement) _magnetMovement = gameObject->GetOrAddComponent<MagnetMovement>();
    _magnetMovement->Activate(target, speed);
}

void CollectableBase::StopMagnet() {
    if (_burstMotion) _burstMotion->StopMagnet();
    if (_magnetMovement) _magnetMovement->Deactivate();
}

void CollectableBase::DisableMagnet() {
    StopMagnet();
    if (_rigidbody) _rigidbody->velocity = {};
}

bool CollectableBase::IsInBurstMotion() const { return _burstMotion && _burstMotion->IsActive(); }

void CollectableBase::InitBurst(Vec2 velocity, float spin, std::optional<float> overrideLife) { InitBurst(burstConfig.get(), velocity, spin, overrideLife); }

void CollectableBase::InitBurst(BurstMotionConfigSO* config, Vec2 velocity, float spin, std::optional<float> overrideLife) {
    if (!_burstMotion) _burstMotion = gameObject->GetOrAddComponent<BurstMotion>();
    _burstMotion->Init(config, velocity, spin, overrideLife);
}

void CollectableBase::Describe(Fields& f) {
    FIELDS(collectSoundEvent, burstConfig, collectFXConfig, animator, useAnimator);
    SHOW(collected);
}
