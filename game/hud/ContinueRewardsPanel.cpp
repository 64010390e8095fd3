#include "game/hud/ContinueRewardsPanel.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "game/core/Tween.h"
#include "game/ui/Ease.h"
#include "game/ui/UIAnimator.h"

COMPONENT(ContinueRewardsPanel)
void ContinueRewardsPanel::Describe(Fields& f) { FIELDS(titleText, coinsValueText, xpValueText, progressValueText, countDuration, rowStagger); }

static constexpr float ValuePunchScale = 1.08f, ValuePunchDuration = 0.12f;

const ContinueRewardsPanel::Row ContinueRewardsPanel::Rows[] = {
    {&ContinueRewardsPanel::coinsValueText, "{0}"}, {&ContinueRewardsPanel::xpValueText, "+{0}"}, {&ContinueRewardsPanel::progressValueText, "{0} m"}};

void ContinueRewardsPanel::SetData(const std::string& title, int coinsEarned, int xpEarned, int progressMeters, bool animate) {
    StopAllRoutines();
    SetText(titleText, title);
    const int values[] = {coinsEarned, xpEarned, progressMeters};
    std::copy(std::begin(values), std::end(values), _values);
    for (int row = 0; row < 3; row++) ShowRow(row, animate ? 0 : 1);
}

void ContinueRewardsPanel::ShowRow(int row, float part) {
    SetText(this->*Rows[row].text, Format(Rows[row].format, RoundHalfEven(float(_values[row]) * part)));
}

void ContinueRewardsPanel::PlayDelayedReveal(float delay) {
    StopAllRoutines();
    StartRoutine(Reveal(delay));
}

Routine ContinueRewardsPanel::Reveal(float delay) {
    if (delay > 0) co_await RealSeconds{delay};
    for (int row = 0; row < 3; row++) ShowRow(row, 0);
    for (int row = 0; row < 3; row++) {
        auto& text = this->*Rows[row].text;
        if (text) {
            auto count = [&](float t) { ShowRow(row, Ease::OutCubic(Clamp01(t))); };
            co_await TweenSteps(countDuration, count);
            ShowRow(row, 1);
            Routine punch = UIAnimator::AnimatePunch(text->Transform(), ValuePunchScale, ValuePunchDuration);
            co_await std::move(punch);
        }
        co_await RealSeconds{rowStagger};
    }
}
