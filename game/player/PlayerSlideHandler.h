// A swipe down: on the ground a slide, low and for a moment; in the air a fast drop. A steep downhill can start a slide
// of its own that lasts as long as it is steep.
#pragma once
#include "game/core/SoundEventSO.h"
#include "game/core/TimerState.h"
#include "game/player/PlayerStateContext.h"

class PlayerSlideHandler {
public:
    explicit PlayerSlideHandler(PlayerStateContext& context) : _context(context) {}
    void SetSound(SoundEventSO* slide) { _slideSound = slide; }

    void OnFixedUpdate(float fixedDeltaTime);
    bool TryStartSlide(bool forceGroundSlide = false, bool ignoreCooldown = false, bool isSteepSlopeSlide = false);
    void EndSlide();
    void EndSteepSlopeSlide();                            // does not end other slides
    void ResetDownDash() { _airDownDashTriggered = false; }
    void HandleLanding();

    bool IsSliding() const { return _isSliding; }
    // The picture gets up a little before the collider, or a danger would hit the head of a runner who still seems to lie.
    bool LooksLow() const { return _isSliding && _slideTimer.Remaining() > GettingUpTime; }
    bool IsDownDashing() const { return _airDownDashTriggered && !_context.IsGrounded; }

    Event<> OnStartSlide, OnEndSlide;
    Event<> OnDownDashLanded;

private:
    static constexpr float GettingUpTime = 0.07f;         // seconds
    bool TryStartDownDash();

    PlayerStateContext& _context;
    Ref<SoundEventSO> _slideSound;
    TimerState _slideTimer;
    float _slideCooldownTimer = 0;
    double _lastSlideSfxTime = 0;
    bool _isSliding = false, _isSteepSlopeSlide = false, _slideStartedInAir = false;
    bool _airDownDashTriggered = false;                   // a drop is possible once per jump or fall
};
