#include "game/cards/CardCover.h"
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"

namespace {
constexpr float ComeIn = 0.22f, TurnAway = 0.86f;         // fractions of the duration
constexpr float SmallScale = 0.5f, RestScale = 0.78f, FullScale = 1;
constexpr float Tremble = 3.5f, TremblesPerSecond = 13;   // degrees at the end
}

COMPONENT(CardCover)

void CardCover::Awake() { _group = gameObject->GetOrAddComponent<CanvasGroup>(); }

void CardCover::Play(float duration) {
    gameObject->SetActive(true);
    StartRoutine(Hover(duration));
}
void CardCover::Hide() { gameObject->SetActive(false); }

Routine CardCover::Hover(float duration) {
    auto hover = [&](float t) {
        t = Clamp01(t);
        const float come = SmoothStep(Clamp01(t / ComeIn)), away = Clamp01((t - TurnAway) / (1 - TurnAway));
        const float scale = Lerp(SmallScale, RestScale, come) + (FullScale - RestScale) * t * t * t;
        const float shake = Tremble * t * t * float(std::sin(t * duration * TremblesPerSecond * 2 * Pi));
        _group->alpha = come;
        gameObject->SetLocalScale({scale, scale, 1});
        gameObject->SetLocalRotation(Quat::Euler({0, 90 * away * away, shake}));
    };
    co_await TweenSteps(duration, hover);
    Hide();
}
