// Marks a strip of pictures that the background manager scrolls.
#pragma once
#include "game/level/background/Strip.h"

class BackgroundLooper final : public Component {
public:
    Strip backgrounds;
    float speedMultiplier = 1;                            // 1 moves with the world, 0 stays put
    bool autoDetectChildren = true;                       // used if `backgrounds` is empty
    float GetElementWidth() const { return ElementWidth(backgrounds); }

    void Awake() override;
    void Describe(Fields& f);
};
