// Particles among the graphics of a canvas: drawn in its order, cut and faded with it. Added automatically
// to every ParticleSystem there. Its units are those of the canvas.
#pragma once
#include "engine/draw/particles.h"
#include "engine/ui/graphic.h"

class ParticleGraphic final : public Graphic {
public:
    ParticleGraphic() { raycastTarget = false; }
    static void AddMissing();                             // every frame, before drawing

    void Build(FlatMesh& mesh, const PixelGrid& grid) override;
};
