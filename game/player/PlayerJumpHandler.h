// Jumps. A swipe only requests one: the request waits a moment for the ground, and the character still counts as on the ground
// for a moment after leaving it, so that a jump comes when the player means it.
#pragma once
#include "game/core/SoundEventSO.h"
#include "game/core/TimerState.h"
#include "game/player/PlayerStateContext.h"

class PlayerJumpHandler {
public:
    explicit PlayerJumpHandler(PlayerStateContext& context) : _context(context) {}
    void SetSounds(SoundEventSO* jump, SoundEventSO* doubleJump) { _jumpSound = jump; _doubleJumpSound = doubleJump; }

    void OnUpdate(float deltaTime);
    void QueueJump();
    void ForgetQueuedJump() { _bufferedJumpRequested = false; }
    template <class Do> bool TryProcessJumpBuffer(Do&& onBeforeJump);   // true when it jumped
    void ApplyExternalBounce(float bounceForce);

    void HandleLanding();
    void OnBecameAirborne();                              // without a jump: it ran off an edge
    void EnableDoubleJump(bool enabled);                  // takes effect with the next landing; switching off, at once
    bool IsDoubleJumpEnabled() const { return _doubleJumpEnabled; }

    bool PlayJumpStartOnNextState() const { return _playJumpStartOnNextState; }
    void ClearJumpStartFlag() { _playJumpStartOnNextState = false; }

private:
    enum class Jump { None, Ground, Air };
    Jump PossibleJump();                                  // for the buffered request; drops an expired one
    void PerformJump(Jump jump);
    void Launch(float speed, SoundEventSO* sound);

    PlayerStateContext& _context;
    Ref<SoundEventSO> _jumpSound, _doubleJumpSound;
    TimerState _coyoteTimer, _jumpBufferTimer;
    bool _bufferedJumpRequested = false;
    bool _doubleJumpEnabled = true;
    int _airJumpsRemaining = 1;                           // until the next landing
    bool _playJumpStartOnNextState = false;
    double _lastJumpTime = 0, _lastJumpSfxTime = 0;       // game time
};

template <class Do> bool PlayerJumpHandler::TryProcessJumpBuffer(Do&& onBeforeJump) {
    Jump jump = PossibleJump();
    if (jump == Jump::None) return false;
    onBeforeJump();
    PerformJump(jump);
    return true;
}
