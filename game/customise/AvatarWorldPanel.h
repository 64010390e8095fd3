// Turns a grid of avatars with the finger, and gives its canvas a camera. That one can show something of the world behind the grid;
// the grid itself is seen in the same perspective as all canvases on the screen.
#pragma once
#include "engine/base/math.h"
#include "engine/draw/camera.h"

class Canvas;
class RectTransform;

class AvatarWorldPanel final : public Component {
public:
    void Init(::Camera* eventCamera = nullptr);
    void EnsurePerspectiveCamera(::Camera* camera);
    void SetupEventCamera();                              // sets the camera of the canvas that contains this panel
    ::Canvas* Canvas() const { return canvas.get(); }
    RectTransform* AvatarGrid() const { return avatarGrid.get(); }
    void OnDestroy() override { if (ownedCamera) Destroy(ownedCamera->gameObject); }
    void Describe(Fields& f);
private:
    ::Camera* FindCamera() const;
    ::Camera* MakeCamera();

    Ref<::Canvas> canvas;
    Ref<RectTransform> avatarGrid;
    bool useCameraManager = true, preferUICamera = true;  // when on, the manager's UI camera comes before the run's
    bool enablePerspective = true, createCameraIfMissing = true;
    std::string createdCameraName = "AvatarUICamera";
    float cameraFOV = 40;                                 // degrees from bottom to top
    Vec3 cameraPosition{0, 0, -500}, cameraEuler{12, 0, 0};
    Color cameraClearColor{0, 0, 0, 0};
    LayerMask cameraCullingMask;                          // without layers, the camera keeps its own
    bool autoAddTilt = true;
    float autoTiltMaxAngle = 10;                          // degrees
    Ref<::Camera> ownedCamera;
};
