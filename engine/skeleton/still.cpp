#include "engine/skeleton/still.h"

COMPONENT(SkeletonStill)
void SkeletonStill::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(color);
}

void SkeletonStill::Take(const SkeletonRenderer& figure) {
    _mesh.Clear();
    figure.skeleton.AddTo(_mesh);
    _area = BoundsOf(_mesh);
    gameObject->SetPosition(figure.gameObject->Position());
    gameObject->SetRotation(figure.gameObject->Rotation());
    gameObject->SetLocalScale(figure.gameObject->WorldScale());
}

Bounds SkeletonStill::WorldBounds() const { return _mesh.vertices.empty() ? Bounds() : gameObject->World().Around(_area); }

void SkeletonStill::Draw(DrawList& list, DrawCall call, const Camera&) { _mesh.Draw(list, call, gameObject->World(), color, _area); }
