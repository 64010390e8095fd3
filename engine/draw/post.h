// Effects over the finished picture, before the UI is drawn. Whoever wants one switches it on; those that are off cost nothing.
#pragma once
#include "engine/draw/texture.h"

struct PostEffects {
    struct Bloom {                                        // what is brighter than the threshold glows
        bool on = false;
        float intensity = 1, threshold = 0.9f, scatter = 0.7f, clamp = 65472;
        Color tint;
        bool highQualityFiltering = true;
        int skipIterations = 1;                           // fewer wide steps: cheaper, and a smaller glow
    };
    struct ColorLookup {                                  // a strip of 32 squares of 32 by 32: red to the right, green upwards, blue from square to square
        bool on = false;
        Ref<Texture> texture;
        float contribution = 1;
    };
    struct ColorAdjustments {
        bool on = false;
        float postExposure = 0;                           // each 1 doubles the light
        float contrast = 0, saturation = 0;               // -100 to 100
        float hueShift = 0;                               // degrees
        Color colorFilter;
    };
    struct Vignette { bool on = false; float intensity = 0.3f, smoothness = 0.4f; Color color{0, 0, 0, 1}; };
    struct AnalogGlitch { bool on = false; float scanLineJitter = 0, verticalJump = 0, horizontalShake = 0, colorDrift = 0; };   // 0 to 1
    struct DigitalGlitch { bool on = false; float intensity = 0; };

    Bloom bloom;
    ColorLookup colorLookup;
    ColorAdjustments colorAdjustments;
    Vignette vignette;
    AnalogGlitch analogGlitch;
    DigitalGlitch digitalGlitch;
    bool sparing = false;                                 // for weak phones: nothing glows, which costs most
    float worldScale = 1;                                  // of the screen's width and height, in which the world is drawn before it is enlarged
    float glitchWeight = 1;                               // 0 to 1, over both glitches

    static PostEffects& Current();
};
