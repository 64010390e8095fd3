// The part of the world that a view shows.
#pragma once
#include "engine/draw/batch.h"

class Frustum {
public:
    explicit Frustum(const Matrix& view) {
        for (int i = 0; i < 6; i++) {                     // left, right, bottom, top, near, far: row 3 plus or minus row 0, 1 or 2
            float sign = i % 2 ? -1.f : 1.f;
            const float* m = view.m + i / 2;
            _x[i] = view.m[3] + sign * m[0];
            _y[i] = view.m[7] + sign * m[4];
            _z[i] = view.m[11] + sign * m[8];
            _distance[i] = view.m[15] + sign * m[12];
        }
    }
    bool Touches(const Bounds& b) const {                 // may say yes for a box that lies just outside a corner
        if (b.Empty()) return false;
        float farthest[Planes];                           // how far the box reaches in front of each plane
        for (int i = 0; i < Planes; i++)
            farthest[i] = std::max(_x[i] * b.min.x, _x[i] * b.max.x) + std::max(_y[i] * b.min.y, _y[i] * b.max.y)
                + std::max(_z[i] * b.min.z, _z[i] * b.max.z) + _distance[i];
        return std::none_of(farthest, farthest + Planes, [](float f) { return f < 0; });
    }
private:
    static constexpr int Planes = 8;                      // the last two are always passed: eight can be compared as fast as six
    float _x[Planes] = {}, _y[Planes] = {}, _z[Planes] = {}, _distance[Planes] = {};
};
