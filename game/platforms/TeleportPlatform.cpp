#include "game/platforms/TeleportPlatform.h"
#include "engine/base/time.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/level/LevelGenerator.h"
#include "game/level/PlatformData.h"
#include "game/platforms/PortalBeam.h"
#include "game/worldfx/LocalFlashVfx.h"

namespace {
constexpr float MaxWaitTime = 15;                         // the player stays hidden for this many seconds at most
constexpr float HiddenInvincible = 0.1f;                  // seconds of the player's time, which stands still while he is hidden
constexpr float HiddenAfter = 0.3f;                       // the part of the flash's duration after which he is hidden

// The road has stopped, so that the exit will never arrive: the player reappears where he is.
bool LevelEnds() { return LevelGenerator::Instance && LevelGenerator::Instance->IsScrollFrozen(); }
}

COMPONENT(TeleportPlatform)
void TeleportPlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(exitOffset, exitPortalPrefab, invincibilityDuration, launchForce, portalStreamVfxPrefab, entryVfxPrefab, exitVfxPrefab, travelVfxPrefab,
           entryFlashColor, flashSize, flashDuration, flashGlowIntensity, teleportSound, arrivalSound);
    SHOW(_hidden);
}

void TeleportPlatform::Awake() {
    if (auto collider = GetComponent<Collider>()) collider->isTrigger = true;
    _beam = GetComponentInChildren<PortalBeam>(true);
}

void TeleportPlatform::Initialize() {
    PlatformBase::Initialize();
    SpawnExitPortal();
    UpdateExitPortalPosition();
}

void TeleportPlatform::ApplyOverrides(const PlatformRuntimeOverrides& overrides) {
    if (!overrides.overrideTeleport) return;
    exitOffset = overrides.teleportOffset;
    invincibilityDuration = overrides.teleportInvincibility;
    UpdateExitPortalPosition();
}

// ---- the exit ----

// The prefab may be a teleport platform itself, even this one: it is only shown, and neither teleports nor has an exit.
void TeleportPlatform::SpawnExitPortal() {
    const bool isExit = gameObject->Parent() && gameObject->Parent()->GetComponentInParent<TeleportPlatform>();
    if (!exitPortalPrefab || _exitPortalInstance || isExit) return;
    GameObject* exit = Instantiate(exitPortalPrefab.get(), gameObject);
    exit->name = gameObject->name + "_ExitPortal";
    exit->SetLocalPosition(exitOffset);
    ForEachInChildren<Collider>(*exit, [](Collider& c) { c.SetEnabled(false); });
    if (auto gate = exit->GetComponent<TeleportPlatform>()) gate->SetEnabled(false);
    _exitPortalInstance = exit;
}

void TeleportPlatform::UpdateExitPortalPosition() {
    if (_exitPortalInstance) _exitPortalInstance->SetPosition(GetExitPosition());
    if (_beam) _beam->LeadTo(GetExitPosition());
}

// ---- the way there ----

void TeleportPlatform::OnTriggerEnter(Collider& other) {
    IPlayerController* player = TouchingController(other);
    if (!player || IsCarrying() || LevelEnds()) return;
    if (GetExitPosition().x <= other.gameObject->Position().x)
        return Logger::LogWarning("[TeleportPlatform] Exit point must be ahead of player!");
    _traveller = player;
    _latest = this;
    StartRoutine(Teleport());
}

Routine TeleportPlatform::Teleport() {
    Ref<Body> body = _traveller->FindComponent<Body>();
    const float entryX = _traveller->SceneObject()->Position().x;
    PlaySfx(teleportSound.get());
    SpawnPortalStreamVfx();
    PlayEffect(entryVfxPrefab.get(), gameObject);
    LocalFlashVfx::Spawn(_traveller->GetBodyCenter(), entryFlashColor, flashSize, flashDuration, 0.4f, flashGlowIntensity);
    co_await Seconds(flashDuration * HiddenAfter);

    if (LevelEnds()) _traveller = nullptr;                // the player isn't hidden yet, and runs on
    if (!_traveller) co_return;
    _traveller->ForceIdle();
    _traveller->SetInvincible(HiddenInvincible);
    if (IRun* run = IRun::Current()) run->SetPlayerPresent(false);
    _hidden = true;
    _travelVfx = VfxSpawner::Spawn(travelVfxPrefab.get(), _traveller->SceneObject());

    for (float waited = 0; _traveller && GetExitPosition().x > entryX; co_await NextFrame()) {
        if ((waited += Time::deltaTime) >= MaxWaitTime || LevelEnds()) break;
        if (body) body->SetPosition({entryX, GetExitPosition().y});
        if (_travelVfx && _beam) _travelVfx->SetPosition(_beam->PlaceAt(entryX));
    }

    if (!_traveller) co_return;
    Ref<IPlayerController> player = _traveller;
    PutDown();
    if (!LevelEnds()) player->Throw({0, std::max(0.f, launchForce)});
    PlaySfx(arrivalSound.get());
    PlayEffect(exitVfxPrefab.get(), _exitPortalInstance ? _exitPortalInstance.get() : gameObject);
    Color fainter = entryFlashColor;
    fainter.a *= 0.6f;
    LocalFlashVfx::Spawn(GetExitPosition(), fainter, flashSize * 1.2f, flashDuration * 0.8f, 0.5f, flashGlowIntensity * 0.7f);
}

// Shows the player again, at the exit.
void TeleportPlatform::PutDown() {
    Ref<IPlayerController> player = std::exchange(_traveller, nullptr);
    if (GameObject* light = std::exchange(_travelVfx, nullptr).get()) VfxSpawner::StopLoopedVfx(light);
    if (!std::exchange(_hidden, false) || !player) return;
    if (auto* body = player->FindComponent<Body>(); body && !LevelEnds()) body->SetPosition(GetExitPosition().xy());
    if (IRun* run = IRun::Current()) run->SetPlayerPresent(true);
    player->SetInvincible(invincibilityDuration);
}

// If the platform is disabled during a teleport, the player still arrives.
void TeleportPlatform::OnDisable() {
    PutDown();
    if (_beam) _beam->Hide();
}

void TeleportPlatform::SpawnPortalStreamVfx() {
    GameObject* stream = PlayEffect(portalStreamVfxPrefab.get(), gameObject);
    if (stream && HasExitPoint()) stream->SetLocalRotation(Quat::Angle(AngleOf(exitOffset)));
}
