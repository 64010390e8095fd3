#include "game/customise/AvatarWorldPanel.h"
#include "engine/ui/canvas.h"
#include "game/camera/CameraManager.h"
#include "game/uifx/PanelTilt.h"

static constexpr float NearPlane = 0.3f, FarPlane = 2000;

COMPONENT(AvatarWorldPanel)
void AvatarWorldPanel::Describe(Fields& f) {
    FIELDS(canvas, avatarGrid, useCameraManager, preferUICamera, enablePerspective, createCameraIfMissing, createdCameraName, cameraFOV, cameraPosition, cameraEuler,
           cameraClearColor, cameraCullingMask, autoAddTilt, autoTiltMaxAngle);
}

::Camera* AvatarWorldPanel::FindCamera() const {
    auto* cameras = useCameraManager ? CameraManager::Instance.get() : nullptr;
    if (!cameras) return nullptr;
    ::Camera *first = cameras->UICamera(), *second = cameras->GameplayCam();
    if (!preferUICamera) std::swap(first, second);
    return first ? first : second;
}

::Camera* AvatarWorldPanel::MakeCamera() {
    if (ownedCamera) return ownedCamera.get();
    ownedCamera = (new GameObject(createdCameraName))->AddComponent<::Camera>();
    ownedCamera->cullingMask = {};                        // the world already has a camera
    return ownedCamera.get();
}

void AvatarWorldPanel::Init(::Camera* eventCamera) {
    if (!canvas) return;
    ::Camera* camera = eventCamera ? eventCamera : FindCamera();
    if (!camera && createCameraIfMissing) camera = MakeCamera();
    if (enablePerspective) EnsurePerspectiveCamera(camera);
    else if (camera) {
        canvas->mode = CanvasMode::Camera;
        canvas->camera = camera;
    }
    if (autoAddTilt && !GetComponent<PanelTilt>()) gameObject->AddComponent<PanelTilt>()->maxAngle = autoTiltMaxAngle;
}

void AvatarWorldPanel::EnsurePerspectiveCamera(::Camera* camera) {
    if (!canvas) return;
    auto* cameras = CameraManager::Instance.get();
    if (cameras && camera == cameras->GameplayCam()) camera = nullptr;   // the world would be seen from elsewhere
    if (!camera && createCameraIfMissing) camera = MakeCamera();
    if (!camera) return;
    camera->gameObject->SetPosition(cameraPosition);
    camera->gameObject->SetRotation(Quat::Euler(cameraEuler));
    camera->orthographic = false;
    camera->fieldOfView = cameraFOV;
    camera->nearPlane = NearPlane;
    camera->farPlane = FarPlane;
    camera->clear = cameraClearColor.a > 0;               // a transparent colour leaves the world's picture as it is
    camera->backgroundColor = cameraClearColor;
    if (cameraCullingMask.bits) camera->cullingMask = cameraCullingMask;
    canvas->mode = CanvasMode::Camera;
    canvas->camera = camera;
}

void AvatarWorldPanel::SetupEventCamera() {
    auto on = GetComponentInParent<::Canvas>();
    if (!on) return;
    ::Camera* camera = FindCamera();
    on->camera = camera ? camera : ::Camera::Main();
}
