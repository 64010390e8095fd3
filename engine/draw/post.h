// Post effects: applied to the picture of the world, before the UI is drawn. Those that are off cost nothing.
#pragma once
#include "engine/draw/texture.h"

struct PostEffects {
    struct Bloom {                                        // a glow around what is brighter than the threshold
        bool on = false;
        float intensity = 1, threshold = 0.9f, scatter = 0.7f, clamp = 65472;
        Color tint;
        bool highQualityFiltering = true;                 // false: cheaper, and the glow is a little less smooth
        int skipIterations = 1;                           // from 2 on, leaves out the widest steps: cheaper, and a smaller glow
        bool operator==(const Bloom&) const = default;
    };
    // The texture holds 32 squares in a row, 32 by 32 each: red to the right, green upwards, blue from square to square.
    struct ColorLookup {
        bool on = false;
        Ref<Texture> texture;
        float contribution = 1;
    };
    struct ColorAdjustments {
        bool on = false;
        float postExposure = 0;                           // in stops: 1 doubles the brightness
        float contrast = 0, saturation = 0;               // -100 to 100
        float hueShift = 0;                               // degrees
        Color colorFilter;
    };
    struct AnalogGlitch { bool on = false; float scanLineJitter = 0, verticalJump = 0, horizontalShake = 0, colorDrift = 0; };   // 0 to 1
    struct DigitalGlitch { bool on = false; float intensity = 0; };

    Bloom bloom;
    ColorLookup colorLookup;
    ColorAdjustments colorAdjustments;
    AnalogGlitch analogGlitch;
    DigitalGlitch digitalGlitch;
    bool sparing = false;                                 // for weak phones: no bloom, the most expensive effect
    float worldScale = 1;                                  // resolution of the world, as a part of the screen's. Canvases always have the full one
    float glitchWeight = 1;                               // 0 to 1, a factor for both glitches

    static PostEffects& Current();
    void CompileSoon() const;                             // compiles the shaders for these effects before a picture needs them
};
