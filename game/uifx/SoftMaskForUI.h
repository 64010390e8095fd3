// Lets everything on its object and below it fade towards the edges of its rectangle, or in the shape of a texture.
#pragma once
#include "engine/ui/graphic.h"

class SoftMaskForUI final : public Component {
public:
    Ref<Texture> maskTexture;                             // without a texture, the mask is the rectangle
    float softness = 0.05f;                               // how wide the edges are, in parts of the rectangle
    Ref<Shader> softMaskShader;                           // none: UI/SoftMask. Another one needs the same properties

    void UpdateMask();                                    // has to be called when something below has moved or is new
    void OnEnable() override { UpdateMask(); }
    void OnDisable() override;
    void Describe(Fields& f);
private:
    struct Masked { Ref<Graphic> graphic; Ref<Material> own; };
    std::vector<Masked> _graphics;
    std::unique_ptr<Material> _look;                      // shared by them: what differs is set for each
};
