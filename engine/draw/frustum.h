// The part of the world that a view shows.
#pragma once
#include "engine/draw/batch.h"

class Frustum {
public:
    explicit Frustum(const Matrix& view) {
        for (int i = 0; i < 6; i++) {                     // left, right, bottom, top, near, far: row 3 plus or minus row 0, 1 or 2
            float sign = i % 2 ? -1.f : 1.f;
            const float* m = view.m + i / 2;
            _planes[i] = {{view.m[3] + sign * m[0], view.m[7] + sign * m[4], view.m[11] + sign * m[8]}, view.m[15] + sign * m[12]};
        }
    }
    bool Touches(const Bounds& b) const {                 // may say yes for a box that lies just outside a corner
        if (b.Empty()) return false;
        for (auto& [n, d] : _planes) {
            Vec3 farthest{n.x > 0 ? b.max.x : b.min.x, n.y > 0 ? b.max.y : b.min.y, n.z > 0 ? b.max.z : b.min.z};
            if (Dot(n, farthest) + d < 0) return false;
        }
        return true;
    }
private:
    struct Plane { Vec3 normal; float distance; };
    Plane _planes[6];
};
