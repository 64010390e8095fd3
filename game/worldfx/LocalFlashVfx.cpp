#include "game/worldfx/LocalFlashVfx.h"
#include "game/core/Tween.h"
#include "game/worldfx/SpriteGlow.h"

namespace {
constexpr float RisePart = 0.25f;                         // the part of its time in which it grows
constexpr float FirstIntensity = 0.5f, LastGrowth = 0.2f;
constexpr int CircleSize = 64;                            // pixels, which make one unit
constexpr int FlashOrder = 100;
constexpr float HighlightDuration = 0.3f;

Sprite* FlashCircle() {
    static Sprite* circle = [] {
        std::vector<uint32_t> pixels;
        for (int y = 0; y < CircleSize; y++) for (int x = 0; x < CircleSize; x++) {
            Vec2 fromMiddle{float(x) - 31.5f, float(y) - 31.5f};
            float light = Clamp01(1 - Length(fromMiddle) / 31);
            pixels.push_back(0xFFFFFFu | uint32_t(light * light * 255) << 24);
        }
        Sprite* s = Sprite::Create(Texture::Create(CircleSize, CircleSize, pixels.data()), CircleSize);
        s->name = "FlashCircle";
        return s;
    }();
    return circle;
}
}

COMPONENT(LocalFlashVfx)
COMPONENT(PowerupHighlightFX)

LocalFlashVfx* LocalFlashVfx::Spawn(Vec3 position, Color color, float size, float duration, float startScale, float bloomIntensity) {
    auto* object = new GameObject("TeleportFlash");
    object->SetPosition(position);
    auto* picture = object->AddComponent<SpriteRenderer>();
    picture->sprite = FlashCircle();
    picture->sortingLayer = "ForegroundFX";
    picture->order = FlashOrder;
    auto* flash = object->AddComponent<LocalFlashVfx>();
    flash->_glow = object->AddComponent<SpriteGlow>();
    flash->_glow->SetGlow(color, bloomIntensity);
    flash->StartRoutine(flash->Flash(color, size, duration, startScale, bloomIntensity));
    return flash;
}

Routine LocalFlashVfx::Flash(Color color, float size, float duration, float startScale, float bloomIntensity) {
    auto rise = [=, this](float part) {
        part = Clamp01(part);
        SetWidth(size * Lerp(startScale, 1.f, part));
        _glow->SetGlow(color, Lerp(FirstIntensity, bloomIntensity, part));
    };
    auto fade = [=, this](float part) {
        float gone = Clamp01(part) * Clamp01(part);
        SetWidth(size * (1 + LastGrowth * gone));
        _glow->SetGlow(color, bloomIntensity * (1 - gone));
    };
    co_await TweenSteps(duration * RisePart, rise, false);
    co_await TweenSteps(duration * (1 - RisePart), fade, false);
    Destroy(gameObject);
}

void LocalFlashVfx::SetWidth(float width) { gameObject->SetLocalScale({width, 2 * width, 1}); }

void PowerupHighlightFX::Play(Color c, float r) { LocalFlashVfx::Spawn(gameObject->Position(), c, 2 * r, HighlightDuration); }
