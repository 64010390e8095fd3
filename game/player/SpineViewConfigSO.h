// How the pictures of all characters behave.
#pragma once
#include "engine/scene/assets.h"

class SpineViewConfigSO final : public Asset {
public:
    float runAnimSpeedMultiplier = 1;                     // of the run, over the speed of the world
    float minRunAnimTimeScale = 0.5f, maxRunAnimTimeScale = 3;

    float idleMinDelay = 1.5f, idleMaxDelay = 3.5f;       // seconds between two idle animations
    bool returnRunBetweenIdles = false;
    bool autoIdleForUI = true;                            // in menus it idles by itself

    std::string worldTintProperty = "_Color", worldBlackProperty = "_Black";   // of the skeleton's shader

    bool flashUseBlackOverlay = true;                     // the dark parts take the flash's colour
    Color flashColor{0, 0, 0, 1};
    float flashMinAlpha = 0;
    int flashPulses = 2;
    bool flashUseUnscaledTime = false;                    // the blinking as well

    int blinkTrack = 1;                                   // of the eyes
    float blinkMixDuration = 0.05f, blinkAlpha = 1;
    float doubleBlinkChance = 0.15f, doubleBlinkGap = 0.12f;
    void Describe(Fields& f);
};
