#include "game/player/PlayerVfxController.h"
#include "game/player/BlinkHandler.h"
#include "game/player/DashVfxHandler.h"
#include "game/player/DissolveHandler.h"
#include "game/player/ImpactVfxHandler.h"
#include "game/player/MagnetVfxHandler.h"
#include "game/player/PlayerGhostTrail.h"
#include "game/player/ShieldVfxHandler.h"

void PlayerVfxController::Describe(Fields& f) {
    FIELDS(dashConfig, dissolveConfig, shieldConfig, flashConfig, impactConfig, magnetConfig, ghostTrail, vfxParent, groundCheck, useDissolve);
}
COMPONENT(PlayerVfxController)

void PlayerVfxController::Awake() {
    if (!vfxParent) vfxParent = gameObject;
    if (!ghostTrail) ghostTrail = GetComponentInChildren<PlayerGhostTrail>(true);
}

template <class Handler, class... Config> Ref<Handler> PlayerVfxController::Add(Config... config) {
    auto* handler = new Handler(config...);
    _handlers.emplace_back(handler);
    return handler;
}

void PlayerVfxController::Initialize(IPlayerController& owner, ICharacterRuntimeView* characterView) {
    if (_owner == &owner) return;
    CleanupHandlers();
    Add<DashVfxHandler>(dashConfig.get(), ghostTrail.get());
    if (useDissolve) _dissolve = Add<DissolveHandler>(dissolveConfig.get());
    _shield = Add<ShieldVfxHandler>(shieldConfig.get());
    _blink = Add<BlinkHandler>(flashConfig.get());
    Add<ImpactVfxHandler>(impactConfig.get(), groundCheck.get());
    _magnet = Add<MagnetVfxHandler>(magnetConfig.get());

    PlayerVfxContext context{&owner, characterView, vfxParent, this};
    for (auto& handler : _handlers) handler->Initialize(context);
    _owner = &owner;
}

void PlayerVfxController::CleanupHandlers() {
    for (auto& handler : _handlers) handler->Cleanup();
    _handlers.clear();
    _owner = nullptr;
}

void PlayerVfxController::Update() { for (auto& handler : _handlers) handler->Update(); }

// ---- asked for by others ----

void PlayerVfxController::SetDissolveAmount(float amount) { if (_dissolve) _dissolve->SetAmount(amount); }
void PlayerVfxController::DissolveIn(float duration) { if (_dissolve) _dissolve->DissolveIn(duration); }
void PlayerVfxController::DissolveOut(float duration) { if (_dissolve) _dissolve->DissolveOut(duration); }
bool PlayerVfxController::IsDissolveReady() const { return _dissolve && _dissolve->GetOrigin(); }
GameObject* PlayerVfxController::GetDissolveOriginTransform() const { return IsDissolveReady() ? _dissolve->GetOrigin() : gameObject; }
void PlayerVfxController::SetMagnetActive(bool active) { if (_magnet) _magnet->SetActive(active); }
void PlayerVfxController::PlayHitFlash() { if (_blink) _blink->PlayHitFlash(); }
void PlayerVfxController::StartInvincibilityBlink(float duration) { if (_blink) _blink->StartBlink(duration); }
void PlayerVfxController::StopInvincibilityBlink() { if (_blink) _blink->StopBlink(); }
void PlayerVfxController::ShowBubble(bool shown) { if (_shield) _shield->ShowBubble(shown); }
