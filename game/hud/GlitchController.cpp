#include "game/hud/GlitchController.h"
#include "engine/ui/image.h"

COMPONENT(GlitchController)
void GlitchController::Describe(Fields& f) { FIELDS(glitchImage); }

void GlitchController::Set(float on) {
    if (glitchImage) glitchImage->block.SetFloat("_GlitchOn", on);
}
