#include "game/platforms/VanishingPlatforms.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/physics/physics.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/level/ObjectMover.h"
#include "game/level/PlatformData.h"

// ---- falling ----

void FallingPlatform::ApplyOverrides(const PlatformRuntimeOverrides& overrides) {
    if (!overrides.overrideFalling) return;
    fallDelay = overrides.fallingDelay;
    fallGravityScale = overrides.fallingGravityScale;
}

void FallingPlatform::Initialize() { _place = gameObject->LocalPosition(); }

void FallingPlatform::FullReset() {
    StopRoutine(_fall);
    gameObject->SetLocalPosition(_place);
    if (auto mover = GetComponent<ObjectMover>()) mover->SetEnabled(true);
    SetThere(true);
}

void FallingPlatform::SetThere(bool there) {
    std::vector<Renderer*> renderers;
    gameObject->GetComponentsInChildren(renderers, true);
    for (Renderer* r : renderers) r->SetEnabled(there);
    if (auto collider = GetComponent<Collider>()) collider->SetEnabled(there);
}

void FallingPlatform::TriggerFall() { if (!_fall) _fall = StartRoutine(Fall()); }

Routine FallingPlatform::Fall() {
    if (auto mover = GetComponent<ObjectMover>()) mover->SetEnabled(false);
    Vec3 place = gameObject->LocalPosition();
    for (float t = 0; t < fallDelay; t += Time::deltaTime) {
        float shake = t * shakeSpeed;
        if (shakeBeforeFall) gameObject->SetLocalPosition(place + Vec3{std::sin(shake), 0.5f * std::cos(1.3f * shake)} * shakeIntensity);
        co_await NextFrame();
    }
    gameObject->SetLocalPosition(place);
    PlayEffect(fallVfx.get(), gameObject->Position());
    PlaySfx(fallSound.get());

    float speed = 0;
    for (float t = 0; t < destroyDelay; t += Time::deltaTime) {
        speed += Physics::gravity.y * fallGravityScale * Time::deltaTime;
        gameObject->Move(0, speed * Time::deltaTime);
        co_await NextFrame();
    }
    SetThere(false);
}

// ---- crumbling ----

void CrumblingPlatform::Awake() {
    _collider = GetComponent<Collider>();
    if (!segments.empty()) return;
    std::vector<SpriteRenderer*> all;
    gameObject->GetComponentsInChildren(all);
    segments.assign(all.begin(), all.end());
}

void CrumblingPlatform::OnPlayerLanded(IPlayerController&) {
    if (!std::exchange(_triggered, true)) StartRoutine(Crumble());
}

Routine CrumblingPlatform::Crumble() {
    co_await Seconds(startDelay);
    PlaySfx(crumbleSound.get());
    for (auto& piece : segments) {
        if (piece) {
            piece->SetEnabled(false);
            PlayEffect(crumbleVfx.get(), piece->gameObject->Position());
        }
        co_await Seconds(segmentInterval);
    }
    if (_collider) _collider->SetEnabled(false);
    if (!respawn) co_return;
    co_await Seconds(respawnDelay);
    Restore();
}

void CrumblingPlatform::Restore() {
    if (!std::exchange(_triggered, false)) return;
    for (auto& piece : segments) if (piece) piece->SetEnabled(true);
    if (_collider) _collider->SetEnabled(true);
}

// ---- flickering ----

void GlitchPlatform::Initialize() {
    MovingPlatformBase::Initialize();
    if (renderers.empty()) {
        std::vector<Renderer*> all;
        gameObject->GetComponentsInChildren(all);
        renderers.assign(all.begin(), all.end());
    }
    if (colliders.empty()) {
        std::vector<Collider*> own;
        gameObject->GetComponents(own);
        colliders.assign(own.begin(), own.end());
    }
    _originalMaterials.resize(renderers.size());
    StartRoutine(Loop());
}

float GlitchPlatform::CarriesFor() const { return std::max(0.f, float(_solidUntil - Time::unscaledTime)); }

void GlitchPlatform::Show(bool seen, bool solid, bool flickers) {
    for (size_t i = 0; i < renderers.size(); i++) {
        renderers[i]->SetEnabled(seen);
        if (auto& material = renderers[i]->material; glitchMaterial) {
            if (material != glitchMaterial) _originalMaterials[i] = material;   // the level's theme may have changed it
            material = flickers ? glitchMaterial : _originalMaterials[i];
        }
        renderers[i]->block.SetFloat("_GlitchOn", flickers ? 1 : 0);
    }
    for (auto& c : colliders) c->SetEnabled(solid);
}

Routine GlitchPlatform::Loop() {
    while (true) {
        _solidUntil = Time::unscaledTime + visibleDuration;
        Show(true, true, false);
        co_await RealSeconds(visibleDuration - glitchPreHide);
        Show(true, true, true);
        co_await RealSeconds(glitchPreHide);
        Show(false, false, false);
        co_await RealSeconds(glitchDuration - glitchPreShow);
        Show(true, false, true);
        co_await RealSeconds(glitchPreShow);
    }
}

COMPONENT(FallingPlatform)
COMPONENT(CrumblingPlatform)
COMPONENT(GlitchPlatform)
void FallingPlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(fallDelay, destroyDelay, fallGravityScale, shakeBeforeFall, shakeIntensity, shakeSpeed, fallSound, fallVfx);
}
void CrumblingPlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(segments, startDelay, segmentInterval, respawn, respawnDelay, crumbleVfx, crumbleSound);
}
void GlitchPlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(renderers, colliders, visibleDuration, glitchDuration, glitchPreHide, glitchPreShow, glitchMaterial);
}
