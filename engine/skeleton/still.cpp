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

Bounds SkeletonStill::WorldBounds() const {
    Bounds b;
    if (_mesh.vertices.empty()) return b;
    for (float x : {_area.x, _area.Right()}) for (float y : {_area.y, _area.Top()}) b.Add(gameObject->ToWorld({x, y}));
    return b;
}

void SkeletonStill::Draw(DrawList& list, DrawCall call, const Camera&) { _mesh.Draw(list, call, gameObject->World(), color, _area); }
