// Scrolls the texture of a sprite. Its material must use the shader "Sprites/Panning".
#pragma once
#include "engine/scene/component.h"

class SpritePanningController final : public Component {
public:
    void SetScrollSpeed(float speedX, float speedY);      // pictures per second
    void SetTintColor(Color color);

    void Awake() override { Push(); }                     // not later: a pool restores the sprite as it was after Awake
    void Describe(Fields& f);
private:
    void Push();
    float scrollSpeedX = -1.5f, scrollSpeedY = 0;
    Color tintColor;
};
