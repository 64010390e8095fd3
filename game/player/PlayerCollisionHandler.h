// Decides whether a hit costs a life, and protects the character for a while after one.
#pragma once
#include "game/core/SoundEventSO.h"
#include "game/core/TimerState.h"
#include "game/player/PlayerStateContext.h"

class PlayerCollisionHandler {
public:
    explicit PlayerCollisionHandler(PlayerStateContext& context) : _context(context) {}
    void SetSound(SoundEventSO* lifeLost) { _lifeLostSound = lifeLost; }

    void OnUpdate(float deltaTime);
    void OnHit(const std::string& cause);
    void OnLifeLost();                                    // called by the run
    bool IsInvincible() const;
    void SetInvincible(float duration);
    void Protect(float duration);
    void RemoveInvincibility();

private:
    PlayerStateContext& _context;
    Ref<SoundEventSO> _lifeLostSound;
    TimerState _invincibilityTimer, _bubbleTimer;
};
