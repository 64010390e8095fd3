// A picture of a skeleton as it stood at one moment: an after-image, a ghost.
#pragma once
#include "engine/skeleton/player.h"

class SkeletonStill final : public Renderer {
public:
    Color color;

    void Take(const SkeletonRenderer& figure);            // its shape and its place in the world

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    void Describe(Fields& f);
private:
    FlatMesh _mesh;
    Rect _area;
};
