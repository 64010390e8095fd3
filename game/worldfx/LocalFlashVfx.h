// A flash of light at a point, twice as tall as it is wide.
//
//     LocalFlashVfx::Spawn(player->GetBodyCenter(), cyan, 4.5f, 0.3f, 0.4f, 3);
#pragma once
#include "engine/scene/component.h"

class SpriteGlow;

class LocalFlashVfx final : public Component {
public:
    // Grows from `startScale` of its size for a quarter of its time, then fades. It destroys itself.
    static LocalFlashVfx* Spawn(Vec3 position, Color color, float size, float duration, float startScale = 0.3f, float bloomIntensity = 2);
private:
    Routine Flash(Color color, float size, float duration, float startScale, float bloomIntensity);
    void SetWidth(float width);
    Ref<SpriteGlow> _glow;
};

// Marks what a power-up has just changed.
class PowerupHighlightFX final : public Component {
public:
    void Play(Color c, float r);                          // in units
};
