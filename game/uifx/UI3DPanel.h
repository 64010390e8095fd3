// A panel that seems to stand in space: flat with a fake perspective, or really turned. It lifts, grows and casts a shadow
// under a finger. On real time.
#pragma once
#include "engine/ui/pointer.h"

class UI3DPanel final : public Component, public IHoverHandler, public IPressHandler {
public:
    bool useFakePerspective = true;                       // neither this nor the next: only the shadow moves
    float perspectiveX = 0, perspectiveY = 0;             // -1 to 1
    float perspectiveStrength = 0.15f;
    bool useReal3DRotation = false;
    Vec3 rotation{0, -15, 0};                             // degrees, at rest
    bool useLocalRotation = true;
    bool enableHoverLift = true;
    float hoverLiftAmount = 10, hoverScale = 1.05f, hoverSpeed = 10, pressedScale = 0.95f;   // units; the speed per second
    Ref<Graphic> shadowTransform;
    Vec2 hoverShadowOffset{10, -10};
    float hoverShadowAlpha = 0.5f;
    bool enableHoverTilt = false;                         // the panel leans towards the finger
    float maxTiltAmount = 0.1f;                           // at the panel's edge, as a perspective

    void SetPerspective(float x, float y);
    void AnimatePerspective(float targetX, float targetY, float duration);
    void SetRotation(Vec3 newRotation) { rotation = newRotation; }
    void AnimateRotation(Vec3 targetRotation, float duration);

    void OnPointerEnter(const PointerEvent&) override { _hovered = true; }
    void OnPointerExit(const PointerEvent&) override { _hovered = _pressed = false; }
    void OnPointerDown(const PointerEvent&) override { _pressed = true; }
    void OnPointerUp(const PointerEvent&) override { _pressed = false; }

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override { _hovered = _pressed = false; }
    void Describe(Fields& f);
private:
    void MoveShadow(float part);
    void ShowFakePerspective();
    void ShowRealRotation();

    RoutineHandle _perspectiveGlide, _rotationGlide;
    Vec3 _basePosition, _baseScale;
    Vec2 _baseShadowOffset;
    float _baseShadowAlpha = 0;
    bool _hovered = false, _pressed = false;
    float _lift = 0, _scale = 1, _shadow = 0;             // smoothed: they follow their targets
    Vec2 _tilt, _perspective;
};
