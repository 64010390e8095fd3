// A skeleton on a canvas. Its origin lies on the pivot; a unit of the world is 100 there, as for sprites.
//
//     hero { at: center  SkeletonGraphic { data: robot  animation: idle } }
#pragma once
#include "engine/skeleton/player.h"
#include "engine/ui/graphic.h"

class SkeletonGraphic final : public Graphic, public SkeletonPlayer {
public:
    SkeletonGraphic() { unscaledTime = true; }            // menus go on while the game is paused

    void Build(FlatMesh& mesh, const PixelGrid& grid) override;
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);
};
