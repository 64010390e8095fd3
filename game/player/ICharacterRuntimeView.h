// The picture of the character, as the player controller and the effects drive it.
#pragma once
#include "game/profile/SkinData.h"

class FlashEffectConfigSO;

class ICharacterRuntimeView : public ISkinnableView {
public:
    virtual void PlayRun() = 0;
    virtual void PlayIdle() = 0;
    virtual void PlayJumpStart() { PlayJump(); }          // called at the take-off
    virtual void PlayJump() = 0;
    virtual void PlaySlide() = 0;
    virtual void PlayDash() = 0;
    virtual void PlayDeath() = 0;

    // ---- every frame ----
    virtual void SetIsGrounded(bool grounded) = 0;
    virtual void SetIsSliding(bool sliding) = 0;
    virtual void SetYVelocity(float yVelocity) = 0;
    virtual void SetReturnToXRatio(float) {}              // 0 to 1: how much it hurries back to its place on the screen

    // ---- effects ----
    virtual void Flinch() {}                              // called when it was hurt
    virtual void Flash(const FlashEffectConfigSO* config) = 0;   // it was hurt, or can't do something. With nullptr, it is a plain flash
    virtual void StartAlphaBlink(float duration, float blinkAlpha, float interval) = 0;
    virtual void StopAlphaBlinkImmediate() = 0;
    virtual GameObject* GetTransform() = 0;
};
