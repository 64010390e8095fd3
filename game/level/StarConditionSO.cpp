#include "game/level/StarConditionSO.h"
#include "engine/draw/sprite.h"
#include "game/core/ClockText.h"
#include "game/core/calls.h"

ASSET(CompleteLevelConditionSO)
ASSET(NoDamageConditionSO)
ASSET(TimeLimitConditionSO)
ASSET(CoinPercentConditionSO)

void StarConditionSO::Describe(Fields& f) { FIELDS(titleKey, descriptionKey, icon, iconTint); }
void TimeLimitConditionSO::Describe(Fields& f) {
    StarConditionSO::Describe(f);
    FIELDS(maxTimeSeconds);
}
void CoinPercentConditionSO::Describe(Fields& f) {
    StarConditionSO::Describe(f);
    FIELDS(requiredPercent);
}

// ---- texts ----

std::string StarConditionSO::GetLocalizedFormat(const std::string& key, const std::string& fallback) { return LocalizeOr(key, fallback); }

std::string StarConditionSO::GetTitle() const { return GetLocalizedFormat(titleKey, ""); }
std::string StarConditionSO::GetDescription() const { return GetLocalizedFormat(descriptionKey, ""); }

// ---- the time ----

static std::string FormatTime(float seconds) { return ClockText(RoundHalfEven(std::trunc(seconds))); }

std::string TimeLimitConditionSO::GetDescription() const {
    return FillIn(GetLocalizedFormat(descriptionKey, "Complete in under {0}"), FormatTime(maxTimeSeconds));
}

std::string TimeLimitConditionSO::GetProgressDetail(const LevelRunStarContext& level) const {
    const bool late = level.runTime > maxTimeSeconds;
    const float shown = late ? std::max(level.runTime, maxTimeSeconds + 1) : level.runTime;   // 57.3 seconds would read like a limit of 57
    return FillIn(GetLocalizedFormat("STAR_YOUR_TIME", "Your time"), FormatTime(maxTimeSeconds)) + ": " + FormatTime(shown);   // a text may show the limit
}

// ---- the coins ----

static int Percent(float fraction) { return RoundHalfEven(fraction * 100); }

bool CoinPercentConditionSO::Evaluate(const LevelRunStarContext& level) const {
    return level.completed && level.CoinShare() >= requiredPercent;
}

std::string CoinPercentConditionSO::GetDescription() const {
    return FillIn(GetLocalizedFormat(descriptionKey, "Collect {0}% of coins"), Percent(requiredPercent));
}

std::string CoinPercentConditionSO::GetProgressDetail(const LevelRunStarContext& level) const {
    const int collected = level.coinsCollected, available = level.totalCoinsAvailable;
    if (available <= 0) return GetLocalizedFormat("STAR_COINS_NO_COINS_DETAIL", "No coins spawned on this level — objective completed.");
    const int needed = RoundHalfEven(std::ceil(requiredPercent * float(available) - 0.001f));   // 0.6f * 25 is a little above 15
    return FillIn(GetLocalizedFormat("STAR_COINS_PERCENT_DETAIL", "Collected {0}/{1} coins ({2}%). Need {3}% ({4} coins)."), collected, available,
                int(int64_t(collected) * 100 / available), Percent(requiredPercent), needed);
}
