// A camera in the world. It looks along +z, with x to the right and y up.
#pragma once
#include "engine/draw/batch.h"

class Camera final : public Component {
public:
    static Camera* Main();                                // the one tagged "MainCamera", else the enabled one with the lowest `depth`; or nullptr

    bool orthographic = false;
    float fieldOfView = 60;                               // degrees, vertical; for perspective
    bool fieldOfViewIsHorizontal = false;                 // makes `fieldOfView` the horizontal angle, so that every screen shows the same width
    float orthographicSize = 5;                           // half the height of the view, in units
    float nearPlane = 0.3f, farPlane = 1000;
    Color backgroundColor{0.02f, 0.03f, 0.05f, 1};
    bool clear = true;                                    // off: draws over the pictures of the cameras before it
    float depth = 0;                                      // cameras with a lower one draw first
    LayerMask cullingMask{AllLayers};                     // it shows only the objects in these layers
    bool postEffects = true;                              // off: drawn after the post effects
    bool mirrored = false;                                // only flips the drawn picture; the conversions below ignore it, except SeenAt

    // Viewport: 0 to 1 from the lower left corner. Screen: pixels from there. Their z is the distance from the camera's plane.
    Vec3 ViewportToWorld(Vec3 viewport) const;
    Vec3 WorldToViewport(Vec3 world) const;               // z is negative behind the camera
    Vec3 ScreenToWorld(Vec3 screen) const;
    Vec3 WorldToScreen(Vec3 world) const;
    Vec3 SeenAt(Vec3 world) const;                        // where a point appears in the drawn picture, which may be mirrored
    float Aspect() const;
    float ViewHeight(float distance) const;               // height of the view at that distance, in units
    bool Sees(const Bounds& world) const;
    Matrix View() const;                                  // from the world to clip space, not mirrored
    Matrix PictureView() const;                           // the same as View, but mirrored if the camera is

    void Describe(Fields& f);
};
