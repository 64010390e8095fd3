#include "game/platforms/BouncePlatform.h"
#include "engine/physics/physics.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/level/PlatformData.h"

namespace {
constexpr float RisingAlready = 1;                        // units per second: a player who rises faster isn't thrown again
constexpr float FlipForce = 10, KeptOfMotion = 0.2f;

void BecomeTrigger(const Component& pad, bool trigger) {
    if (auto collider = pad.GetComponent<Collider>()) collider->isTrigger = trigger;
}
}

// ---- with a surface that pops ----

void BouncePlatform::Awake() {
    BecomeTrigger(*this, triggerMode);
    _visualTarget = gameObject->FindChild("VisualContainer/Plane");
    if (_visualTarget) _visualScale = _visualTarget->LocalScale();
}

void BouncePlatform::ApplyOverrides(const PlatformRuntimeOverrides& overrides) {
    if (overrides.overrideBounce) jumpForce = overrides.bounceJumpForce;
}

void BouncePlatform::OnTriggerEnter(Collider& other) {
    if (auto* player = triggerMode ? TouchingController(other) : nullptr) Bounce(*player);
}

void BouncePlatform::Bounce(IPlayerController& player) {
    StopRoutine(_pop);
    if (_visualTarget) _pop = StartRoutine(Pop());
    if (player.VelocityY() > RisingAlready) return;
    player.Throw({0, jumpForce});
    PlaySfx(bounceSound.get());
}

Routine BouncePlatform::Pop() {
    auto scale = [this](float part) { _visualTarget->SetLocalScale(_visualScale * Lerp(1.f, popMultiplier, SmoothStep(Clamp01(part)))); };
    auto shrink = [scale](float part) { scale(1 - part); };
    co_await TweenSteps(popDuration, scale, false);
    co_await TweenSteps(shrinkDuration, shrink, false);
    scale(0);                                             // also if it shrinks in no time
}

// ---- plain ones ----

void TrampolinePlatform::OnPlayerLanded(IPlayerController& player) {
    player.Throw({0, jumpForce});
    PlaySfx(bounceSound.get());
}

float Trampoline::Thrown(float velocityY) const { return std::max(bounceVelocity, bounceVelocity + KeptOfMotion * velocityY); }

void Trampoline::OnPlayerLanded(IPlayerController& player) {
    if (!targetTag.empty() && player.SceneObject()->tag != targetTag) return;
    player.Throw({player.PushSpeed(), Thrown(player.VelocityY())});
    PlaySfx(bounceSound.get());
}

// Players are thrown when they land.
void Trampoline::OnCollisionEnter(const Collision& touch) {
    if (!touch.gameObject->GetComponent<IPlayerController>()) OnTriggerEnter(touch.collider);
}

void Trampoline::OnTriggerEnter(Collider& other) {
    Body* body = other.AttachedBody();
    if (!body || (!targetTag.empty() && other.gameObject->tag != targetTag)) return;
    if (auto player = body->GetComponent<IPlayerController>()) OnPlayerLanded(*player);
    else body->velocity.y = Thrown(body->velocity.y);
}

// ---- in a direction ----

void BounceDirectional::Awake() { BecomeTrigger(*this, triggerMode); }

Vec2 BounceDirectional::Thrown() const { return (Dot(direction, direction) < 0.0001f ? Vec2{0, 1} : Normalized(direction)) * force; }

void BounceDirectional::OnTriggerEnter(Collider& other) {
    if (auto* player = triggerMode ? TouchingController(other) : nullptr) Bounce(*player);
}

void BounceDirectional::Bounce(IPlayerController& player) {
    player.Throw(Thrown() + Vec2{0, resetVelocity ? 0 : player.VelocityY()});
    PlaySfx(bounceSound.get());
    PlayEffect(bounceVfx.get(), player.SceneObject()->Position().xy());
}

// ---- a little, and with a pause ----

void GravityFlipPlatform::Awake() { BecomeTrigger(*this, true); }

float GravityFlipPlatform::Thrown() const { return gravityMultiplier * FlipForce; }

void GravityFlipPlatform::OnTriggerEnter(Collider& other) {
    auto* player = TouchingController(other);
    if (!player || (_flipping && !allowReTrigger)) return;
    player->Throw({0, Thrown()});
    PlaySfx(flipSound.get());
    PlayEffect(flipVfx.get(), player->SceneObject()->Position().xy());
    StopRoutine(_flipping);
    _flipping = StartRoutine(Rest());
}

COMPONENT(BouncePlatform)
COMPONENT(TrampolinePlatform)
COMPONENT(Trampoline)
COMPONENT(BounceDirectional)
COMPONENT(GravityFlipPlatform)
void BouncePlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(jumpForce, popMultiplier, popDuration, shrinkDuration, triggerMode, bounceSound);
}
void TrampolinePlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(jumpForce, bounceSound);
}
void Trampoline::Describe(Fields& f) { FIELDS(bounceVelocity, targetTag, bounceSound); }
void BounceDirectional::Describe(Fields& f) { FIELDS(direction, force, resetVelocity, triggerMode, bounceSound, bounceVfx); }
void GravityFlipPlatform::Describe(Fields& f) { FIELDS(flipDuration, gravityMultiplier, allowReTrigger, flipSound, flipVfx); }
