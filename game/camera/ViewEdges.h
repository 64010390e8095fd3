// Where the view ends in the plane of the game.
#pragma once
#include "engine/draw/camera.h"
#include "engine/scene/object.h"

inline float ViewEdgeX(const Camera& camera, float viewportX) {
    return camera.ViewportToWorld({viewportX, 0.5f, std::abs(camera.gameObject->Position().z)}).x;
}
inline float ViewLeftEdge(const Camera& camera) { return ViewEdgeX(camera, 0); }
inline float ViewRightEdge(const Camera& camera) { return ViewEdgeX(camera, 1); }
