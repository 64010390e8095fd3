// Puts a canvas into space, in front of its own camera, where it can float and turn a little with the finger. On real time.
#pragma once
#include "engine/scene/component.h"

class Camera;

class UI3DCanvas final : public Component {
public:
    bool createDedicatedCamera = true;
    Ref<Camera> existingCamera;                           // used if there is no dedicated camera. Without it, the scene's camera is used
    float fieldOfView = 60, cameraDepth = 10;
    float distanceFromCamera = 3, canvasScale = 0.005f;   // in world units (without a dedicated camera: from the parent); world units per canvas unit
    Vec2 canvasSize{1920, 1080};
    Vec3 baseRotation;                                    // degrees
    bool enableFloatAnimation = false;
    float floatAmplitude = 0.05f, floatSpeed = 1, rotationAmplitude = 1;   // world units; degrees
    bool enableParallax = false;
    float parallaxStrength = 3, parallaxSmoothing = 5;    // degrees with the finger at the edge of the screen; per second
    std::string uiLayerName = "UI";

    Camera* UICamera() const { return _camera.get(); }
    void SetParallaxStrength(float strength) { parallaxStrength = strength; }
    void SetFieldOfView(float degrees);
    void SetDistance(float distance);
    void RefreshPosition();
    void AnimateZoom(float targetFOV, float duration);

    void Start() override;
    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);
private:
    Camera* MakeCamera();
    Routine Zoom(float targetFOV, float duration);
    RoutineHandle _zoom;
    Ref<Camera> _camera;
    Vec3 _basePosition;
    Vec2 _parallax;
    bool _ready = false;
};
