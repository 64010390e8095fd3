#include "engine/skeleton/graphic.h"

COMPONENT(SkeletonGraphic)
void SkeletonGraphic::Describe(Fields& f) {
    Graphic::Describe(f);
    SkeletonPlayer::Describe(f);
}

void SkeletonGraphic::OnEnable() {
    Join();
}
void SkeletonGraphic::OnDisable() {
    Leave();
}

void SkeletonGraphic::Build(FlatMesh& mesh, const PixelGrid&) {
    if (!IsValid() || color.a <= 0) return;
    skeleton.AddTo(mesh);
    for (DrawVertex& v : mesh.vertices) {
        v.position = v.position * CanvasUnitsPerWorldUnit;
        v.color = v.color * color;
    }
}
