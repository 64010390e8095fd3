// Switches the glitch effect of an image on and off, by its material's `_GlitchOn`.
#pragma once
#include "engine/scene/component.h"

class Image;

class GlitchController final : public Component {
public:
    void EnableGlitch() { Set(1); }
    void DisableGlitch() { Set(0); }
    void Describe(Fields& f);
private:
    void Set(float on);
    Ref<Image> glitchImage;
};
