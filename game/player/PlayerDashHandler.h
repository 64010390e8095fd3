// A swipe to the right: a short eased move forward, then a cooldown.
#pragma once
#include "game/core/TimerState.h"
#include "game/player/PlayerStateContext.h"

class PlayerDashHandler {
public:
    explicit PlayerDashHandler(PlayerStateContext& context) : _context(context) {}

    void OnFixedUpdate(float fixedDeltaTime);
    bool TryStartDash();
    void CancelDash(bool applyCooldown);                  // has no effect without a dash

    Event<> OnDashStarted, OnDashEnded;
    Event<> OnDashRejected;                               // raised when a modifier forbids the dash

private:
    float Duration() const;
    void StartCooldown();
    void EndDash();

    PlayerStateContext& _context;
    TimerState _dashTimer;
    float _dashCooldownTimer = 0;
    float _dashStartX = 0, _dashEndX = 0;
};
