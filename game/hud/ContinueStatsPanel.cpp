#include "game/hud/ContinueStatsPanel.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/Tween.h"
#include "game/ui/AnimHelper.h"

COMPONENT(ContinueStatsPanel)
void ContinueStatsPanel::Describe(Fields& f) {
    FIELDS(livesIconsContainer, liveIconTemplate, lifeFullSprite, lifeEmptySprite, lifeIconStagger, distanceText, distanceLabelText,
           distanceCountDuration);
}

static constexpr float HiddenLifeScale = 0.8f, LifeFadeDuration = 0.12f, LifeScaleDuration = 0.16f;

void ContinueStatsPanel::SetData(int livesLost, int maxLives, int distanceReached, const std::string& distanceLabel, bool animate) {
    StopAllRoutines();
    SetText(distanceLabelText, distanceLabel);
    _distance = distanceReached;
    ShowDistance(animate ? 0 : 1);
    BuildLifeIcons(std::max(0, livesLost), std::max(0, maxLives));
    if (animate) PrepareLifeIcons();
}

void ContinueStatsPanel::BuildLifeIcons(int livesLost, int maxLives) {
    if (!livesIconsContainer || !liveIconTemplate) return;
    DestroyChildren(livesIconsContainer.get());
    for (int i = 0; i < maxLives; i++) {
        GameObject* icon = Instantiate(liveIconTemplate.get(), livesIconsContainer.get());
        if (auto image = icon->GetComponent<Image>()) image->sprite = i < maxLives - livesLost ? lifeFullSprite : lifeEmptySprite;
    }
}

void ContinueStatsPanel::PrepareLifeIcons() {
    if (!livesIconsContainer) return;
    for (GameObject* icon : livesIconsContainer->Children()) {
        icon->GetOrAddComponent<CanvasGroup>()->alpha = 0;
        icon->SetLocalScale({HiddenLifeScale, HiddenLifeScale, HiddenLifeScale});
    }
}

void ContinueStatsPanel::ShowDistance(float part) {
    SetText(distanceText, std::to_string(RoundHalfEven(float(_distance) * part)) + " m");
}

void ContinueStatsPanel::PlayDelayedReveal(float delay) {
    StopAllRoutines();
    StartRoutine(Reveal(delay));
}

Routine ContinueStatsPanel::Reveal(float delay) {
    if (delay > 0) co_await RealSeconds{delay};
    StartRoutine(RevealLifeIcons());
    auto count = [&](float t) { ShowDistance(Ease::OutCubic(Clamp01(t))); };
    co_await TweenSteps(distanceCountDuration, count);
    ShowDistance(1);
}

Routine ContinueStatsPanel::RevealLifeIcons() {
    if (!livesIconsContainer) co_return;
    PrepareLifeIcons();
    for (size_t i = 0; i < livesIconsContainer->Children().size(); i++) {
        GameObject* icon = livesIconsContainer->Children()[i];
        AnimHelper::Fade(this, icon->GetComponent<CanvasGroup>(), 0, 1, LifeFadeDuration, Ease::OutCubic);
        AnimHelper::ScaleTo(this, icon, {1, 1, 1}, LifeScaleDuration, Ease::OutBack);
        co_await RealSeconds{lifeIconStagger};
    }
}
