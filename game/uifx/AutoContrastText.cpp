#include "game/uifx/AutoContrastText.h"
#include "engine/base/time.h"

static constexpr float SmallestChange = 0.01f;

COMPONENT(AutoContrastText)
void AutoContrastText::Describe(Fields& f) {
    FIELDS(uiText, backgroundGraphics, fixedBackgroundColor, lightText, darkText, luminanceThreshold, autoUpdate, updateInterval);
}

Color AutoContrastText::Background() const {
    if (fixedBackgroundColor) return *fixedBackgroundColor;
    Color sum{0, 0, 0, 0};
    int count = 0;
    for (auto& graphic : backgroundGraphics) {
        if (!graphic || !graphic->Enabled()) continue;
        sum = sum + graphic->color;
        count++;
    }
    return count ? sum * (1 / float(count)) : Color{0, 0, 0, 1};
}

static float Linear(float c) { return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f); }

void AutoContrastText::Apply() {
    if (!uiText) uiText = GetComponent<Graphic>();
    if (!uiText) return;
    const Color c = Background();
    const float luminance = 0.2126f * Linear(c.r) + 0.7152f * Linear(c.g) + 0.0722f * Linear(c.b);
    uiText->color = luminance < luminanceThreshold ? lightText : darkText;
}

void AutoContrastText::OnEnable() {
    _lastBackgroundColor = Background();
    _nextUpdateTime = 0;
    Apply();
}

void AutoContrastText::Update() {
    if (!autoUpdate || Time::unscaledTime < _nextUpdateTime) return;
    _nextUpdateTime = Time::unscaledTime + updateInterval;
    const Color now = Background(), change = now - _lastBackgroundColor;
    if (std::max({std::abs(change.r), std::abs(change.g), std::abs(change.b)}) < SmallestChange) return;
    _lastBackgroundColor = now;
    Apply();
}
