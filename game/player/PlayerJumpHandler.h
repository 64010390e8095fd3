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
    template <class Do> bool TryProcessJumpBuffer(Do&& onBeforeJump);   // returns true if the character jumped
    void ApplyExternalBounce(float bounceForce);

    void HandleLanding();
    void RefillAirJumps();
    void OnBecameAirborne();                              // called when the character ran off an edge without a jump
    void EnableDoubleJump(bool enabled);                  // switching it on takes effect with the next landing, and switching it off at once
    bool IsDoubleJumpEnabled() const { return _doubleJumpEnabled; }

    bool PlayJumpStartOnNextState() const { return _playJumpStartOnNextState; }
    void ClearJumpStartFlag() { _playJumpStartOnNextState = false; }

private:
    enum class Jump { None, Ground, Air };
    Jump PossibleJump();                                  // the jump for the buffered request. Drops an expired request
    float JumpSpeed() const;
    void PerformJump(Jump jump);
    void Launch(float speed, SoundEventSO* sound);

    PlayerStateContext& _context;
    Ref<SoundEventSO> _jumpSound, _doubleJumpSound;
    TimerState _coyoteTimer, _jumpBufferTimer;
    bool _bufferedJumpRequested = false;
    bool _doubleJumpEnabled = true;
    int _airJumpsRemaining = 1;                           // air jumps that are left until the next landing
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
