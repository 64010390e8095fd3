// A view of the world. It looks along +z: a smaller z is nearer to it, x runs right and y up.
#pragma once
#include "engine/draw/batch.h"

class Camera final : public Component {
public:
    static Camera* Main();                                // tagged "MainCamera", else the first that draws to the screen; or nullptr

    bool orthographic = false;
    float fieldOfView = 60;                               // degrees from bottom to top, in perspective,
    bool fieldOfViewIsHorizontal = false;                 // or from left to right: then every screen shows the same width
    float orthographicSize = 5;                           // half the height of the view, in units
    float nearPlane = 0.3f, farPlane = 1000;
    Color backgroundColor{0.02f, 0.03f, 0.05f, 1};
    bool clear = true;                                    // off: draws over what cameras before it drew
    float depth = 0;                                      // cameras with a lower one draw first
    LayerMask cullingMask{AllLayers};                     // of objects
    bool postEffects = true;                              // off: drawn after the effects, so it stays clean
    bool mirrored = false;                                // flips the final picture only; the conversions below don't know of it

    // Viewport: 0 to 1 from the lower left corner. Screen: pixels from there. Their z is the distance from the camera's plane.
    Vec3 ViewportToWorld(Vec3 viewport) const;
    Vec3 WorldToViewport(Vec3 world) const;               // z is negative behind the camera
    Vec3 ScreenToWorld(Vec3 screen) const;
    Vec3 WorldToScreen(Vec3 world) const;
    Vec3 SeenAt(Vec3 world) const;                        // the same in the final picture, which may be mirrored
    float Aspect() const;
    float ViewHeight(float distance) const;               // how many units fit from bottom to top, that far away
    bool Sees(const Bounds& world) const;
    Matrix View() const;                                  // from the world to the picture, as the conversions see it
    Matrix PictureView() const;                           // as it is drawn: turned over when it is mirrored

    void Describe(Fields& f);
};
