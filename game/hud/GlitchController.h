// Switches the disturbed look of an image on and off. Its material knows `_GlitchOn`.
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
