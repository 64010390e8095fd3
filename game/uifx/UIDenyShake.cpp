#include "game/uifx/UIDenyShake.h"
#include "engine/ui/image.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"

namespace {
constexpr float Way = 12, Swings = 50;                    // canvas units to a side; radians over the whole shake
constexpr float ShortestShake = 0.05f;
}

COMPONENT(UIDenyShake)
void UIDenyShake::Describe(Fields& f) { FIELDS(duration, useFlash, flashOverlay, flashColor); }

void UIDenyShake::Play() {
    Settle();
    _rest = RectTransform::Need(gameObject)->AnchoredPosition();
    _routine = StartRoutine(Shake());
    if (!_routine) _rest = {};                            // its object is inactive
}

// Restores position and colour, also when a shake is interrupted by another one or by the end of the screen.
void UIDenyShake::Settle() {
    StopRoutine(_routine);
    if (!_rest) return;
    RectTransform::Need(gameObject)->SetAnchoredPosition(*_rest);
    _rest = {};
    if (!flashOverlay) return;
    flashOverlay->color = _restColor;
    flashOverlay->gameObject->SetActive(false);
}

Routine UIDenyShake::Shake() {
    if (useFlash && !flashOverlay)
        Logger::LogWarning("[UIDenyShake] flashOverlay not assigned on '" + gameObject->name + "': give its template one, or switch useFlash off.", Tags::Debug);
    auto* rect = RectTransform::Need(gameObject);
    const bool flashes = useFlash && flashOverlay;
    if (flashOverlay) _restColor = flashOverlay->color;
    if (flashes) flashOverlay->gameObject->SetActive(true);
    auto step = [&](float t) {
        rect->SetAnchoredPosition({_rest->x + (1 - t) * std::sin(Swings * t) * Way, _rest->y});
        if (flashes) flashOverlay->color = flashColor.WithAlpha(flashColor.a * std::max(std::sin(Pi * t), 0.f));
    };
    step(0);
    co_await TweenSteps(std::max(duration, ShortestShake), step);
    Settle();
}
