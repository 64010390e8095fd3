#include "game/uifx/UI3DCanvas.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/Tween.h"
#include "game/uifx/PanelTilt.h"

static constexpr float NarrowestView = 30, WidestView = 90, NearPlane = 0.1f, FarPlane = 100;

COMPONENT(UI3DCanvas)
void UI3DCanvas::Describe(Fields& f) {
    FIELDS(createDedicatedCamera, existingCamera, fieldOfView, cameraDepth, distanceFromCamera, canvasScale, canvasSize, baseRotation, enableFloatAnimation,
           floatAmplitude, floatSpeed, rotationAmplitude, enableParallax, parallaxStrength, parallaxSmoothing, uiLayerName);
}

// ---- setting up ----

Camera* UI3DCanvas::MakeCamera() {
    const int named = LayerIndex(uiLayerName);
    auto* camera = (new GameObject("UI3DCamera", gameObject->Parent()))->AddComponent<Camera>();
    camera->gameObject->SetLocalPosition({});
    camera->clear = camera->postEffects = false;
    camera->fieldOfView = fieldOfView;
    camera->nearPlane = NearPlane;
    camera->farPlane = FarPlane;
    camera->depth = cameraDepth;
    camera->cullingMask = LayerMask(1u << (named >= 0 ? named : LayerIndex("UI")));
    return camera;
}

void UI3DCanvas::Start() {
    _camera = createDedicatedCamera ? MakeCamera() : existingCamera ? existingCamera.get() : Camera::Main();
    if (!_camera) return Logger::LogError("[UI3DCanvas] No camera available!");
    if (_camera->orthographic) Logger::LogWarning("[UI3DCanvas] Camera is orthographic - 3D perspective won't work properly!");

    auto canvas = GetComponent<Canvas>();
    canvas->mode = CanvasMode::World;
    canvas->camera = _camera;
    RectTransform::Need(gameObject)->SetSize(canvasSize);
    if (createDedicatedCamera) gameObject->SetParent(_camera->gameObject, false);
    if (LayerIndex(uiLayerName) >= 0) gameObject->SetLayerRecursively(LayerIndex(uiLayerName));
    _ready = true;
    RefreshPosition();
    Note("", "[UI3DCanvas] Setup complete. Camera FOV={0}, Distance={1}, Scale={2}", _camera->fieldOfView, distanceFromCamera, canvasScale);
}

void UI3DCanvas::RefreshPosition() {
    if (!_ready) return;
    _basePosition = {0, 0, distanceFromCamera};
    gameObject->SetLocalScale(Vec3{1, 1, 1} * canvasScale);
}

void UI3DCanvas::OnDestroy() { if (createDedicatedCamera && _camera) Destroy(_camera->gameObject); }

// ---- settings ----

void UI3DCanvas::SetFieldOfView(float degrees) {
    fieldOfView = Clamp(degrees, NarrowestView, WidestView);
    if (_camera) _camera->fieldOfView = fieldOfView;
}
void UI3DCanvas::SetDistance(float distance) {
    distanceFromCamera = distance;
    if (_ready) _basePosition = {0, 0, distance};
}

void UI3DCanvas::AnimateZoom(float targetFOV, float duration) {
    StopRoutine(_zoom);
    if (_camera) _zoom = StartRoutine(Zoom(targetFOV, duration));
}
Routine UI3DCanvas::Zoom(float targetFOV, float duration) {
    const float from = _camera->fieldOfView;
    auto step = [&](float t) { _camera->fieldOfView = Lerp(from, targetFOV, SmoothStep(Clamp01(t))); };
    co_await TweenSteps(duration, step);
    _camera->fieldOfView = fieldOfView = targetFOV;
}

// ---- every frame ----

void UI3DCanvas::Update() {
    if (!_ready) return;
    const float time = float(Time::realtime) * floatSpeed;
    Vec3 place = _basePosition;
    Quat turn = Quat::Euler(baseRotation);
    if (enableParallax) {
        const Vec2 pointer = PanelTilt::GetPointerNormalized() * 2 - Vec2{1, 1};
        _parallax = Lerp(_parallax, pointer, Clamp01(Time::unscaledDeltaTime * parallaxSmoothing));
        turn = Quat::Euler({_parallax.y * parallaxStrength, -_parallax.x * parallaxStrength, 0}) * turn;
    }
    if (enableFloatAnimation) {
        place.y += std::sin(time) * floatAmplitude;
        turn = Quat::Euler({rotationAmplitude * std::sin(0.7f * time), 0, rotationAmplitude * std::cos(0.5f * time) / 2}) * turn;
    }
    gameObject->SetLocalPosition(place);
    gameObject->SetLocalRotation(turn);
}
