#include "game/hud/PowerUpIconView.h"
#include "engine/draw/sprite.h"
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

COMPONENT(PowerUpIconView)
void PowerUpIconView::Describe(Fields& f) { FIELDS(iconImage, fillImage, countText, timerText, timerNormalColor, timerLowColor, timerLowThreshold); }

void PowerUpIconView::SetIcon(Sprite* sprite) { if (iconImage) iconImage->sprite = sprite; }
void PowerUpIconView::SetCount(int count) { SetText(countText, count >= 2 ? "x" + std::to_string(count) : ""); }

void PowerUpIconView::SetDuration(float total) {
    _totalDuration = total;
    SetTimeLeft(total);
}

void PowerUpIconView::SetTimeLeft(float timeLeft) {
    if (fillImage && _totalDuration > 0) fillImage->fillAmount = 1 - Clamp01(timeLeft / _totalDuration);
    if (!timerText) return;
    bool running = _totalDuration > 0 && timeLeft > 0;
    timerText->gameObject->SetActive(running);
    if (!running) return;
    timerText->text = std::to_string(int(std::ceil(timeLeft)));
    timerText->color = timeLeft <= timerLowThreshold ? timerLowColor : timerNormalColor;
}
