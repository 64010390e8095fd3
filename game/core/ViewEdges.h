// The run's camera, and where its view ends.
#pragma once
#include "engine/draw/camera.h"
#include "engine/scene/object.h"

Camera* RunCamera();                                      // without a camera manager it is the main camera, which may be nullptr

// These look at the plane of the game, unless another depth is given.
inline float ViewEdgeX(const Camera& camera, float viewportX, float z = 0) {
    return camera.ViewportToWorld({viewportX, 0.5f, std::abs(z - camera.gameObject->Position().z)}).x;
}
inline float ViewEdgeY(const Camera& camera, float viewportY, float z = 0) {
    return camera.ViewportToWorld({0.5f, viewportY, std::abs(z - camera.gameObject->Position().z)}).y;
}
inline float ViewLeftEdge(const Camera& camera) { return ViewEdgeX(camera, 0); }
