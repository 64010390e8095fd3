// A figure of a few plain sprites that stands in until the character has its skeleton: one pose for each thing it does.
#pragma once
#include "game/player/ICharacterRuntimeView.h"
#include "engine/scene/object.h"

class SpriteRenderer;

class ProvisionalCharacterView : public Component, public ICharacterRuntimeView {
public:
    void PlayRun() override { _pose = &Run; }
    void PlayIdle() override { _pose = &Idle; }
    void PlayJump() override { _pose = &Jump; }
    void PlaySlide() override { _pose = &Slide; }
    void PlayDash() override { _pose = &Dash; }
    void SetIsGrounded(bool) override {}
    void SetIsSliding(bool sliding) override;
    void SetYVelocity(float yVelocity) override;
    void Flash(const FlashEffectConfigSO*) override;
    void PlayDeath() override {}
    void SetSkin(const SkinData*) override {}
    GameObject* GetTransform() override { return gameObject; }
    void StartAlphaBlink(float duration, float blinkAlpha, float interval) override;
    void StopAlphaBlinkImmediate() override;

    void Awake() override;
    void LateUpdate() override;
    void Describe(Fields& f);

private:
    struct Pose { float lean, backLeg, frontLeg, height; };   // degrees; height of the hips
    static const Pose Idle, Run, Jump, Fall, Slide, Dash;
    Routine BlinkFor(float duration, float alpha, float interval);
    Routine FlashOnce();
    void Paint(Color tint);

    Ref<GameObject> torso, backLeg, frontLeg;
    const Pose* _pose = &Run;
    Pose _now = {};
    float _stride = 0;
    RoutineHandle _blink;
    std::vector<Ref<SpriteRenderer>> _sprites;
    std::vector<Color> _colors;
};
