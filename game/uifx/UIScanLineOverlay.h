// Lets lines run down a screen: over an image beside it, whose material is `scan-lines`.
#pragma once
#include "game/uifx/ShaderEffect.h"

class UIScanLineOverlay final : public ShaderEffect {
public:
    void SetLineColor(Color color) { Write("_LineColor", color); }
    void ApplyDefaults() override;
    void Describe(Fields& f);
private:
    Color defaultLineColor{0.45f, 1, 0.95f, 0.35f};
    float defaultLineSpeed = 0.45f, defaultLineThickness = 0.04f, defaultLineSoftness = 0.06f, defaultLineCount = 1;   // in heights of the image
    float defaultGridStrength = 0.18f, defaultGridFrequency = 240;   // the fine lines that stand still
};
