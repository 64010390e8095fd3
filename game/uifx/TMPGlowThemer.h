// Gives a text a glow: a larger, fainter copy behind it.
#pragma once
#include "engine/scene/component.h"

class Text;

class TMPGlowThemer final : public Component {
public:
    void Apply(Color textColor, Color glowColor);         // the text keeps its opacity
    template <class Palette> void Apply(const Palette* palette) { if (palette) Apply(palette->text, palette->glow); }

    void OnEnable() override;
    void OnDisable() override;                            // the glow lies beside the text, so it has to be hidden, too
    void LateUpdate() override { Follow(); }
    void Describe(Fields& f);
private:
    void EnsureGlowText();
    void Follow();
    Ref<Text> mainText, glowText;                         // by default, these are the text beside it and a new one
    bool autoCreateGlowText = true, syncGlowText = true;
    float glowAlpha = 0.45f, glowScale = 1.035f;          // glowAlpha: a factor for the glow's colour. glowScale: a factor for the text's size
    Vec2 glowOffset;
    bool copyMainMaterial = true;
    std::string glowObjectName = "Generated TMP Glow";
};
