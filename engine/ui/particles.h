// Particles among the graphics of a canvas: drawn in its order, cut and faded with it. Every ParticleSystem there gets one by
// itself. A unit is one of the canvas.
#pragma once
#include "engine/draw/particles.h"
#include "engine/ui/graphic.h"

class ParticleGraphic final : public Graphic {
public:
    ParticleGraphic() { raycastTarget = false; }
    static void AddMissing();                             // every frame, before drawing

    void Build(FlatMesh& mesh, const PixelGrid& grid) override;
};
