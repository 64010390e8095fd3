#include "game/menus/LoadingScreenConfigSO.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/core/Logger.h"
#include "game/level/LevelConfigSO.h"
#include "game/menus/LoadingScreenArgs.h"

// ---- sources ----

void LoadingBackgroundSource::Describe(Fields& f) { FIELDS(sourceType, resourcesPath, addressableKey); }

std::string LoadingBackgroundSource::CacheKey() const {
    if (sourceType == LoadingBackgroundSourceType::ResourcesPath && !resourcesPath.empty()) return "res:" + resourcesPath;
    if (sourceType == LoadingBackgroundSourceType::AddressableKey && !addressableKey.empty()) return "addr:" + addressableKey;
    return "";
}

Sprite* LoadingBackgroundSource::LoadResourcesSprite() const {
    bool named = sourceType == LoadingBackgroundSourceType::ResourcesPath && !resourcesPath.empty();
    return named ? Assets::Find<Sprite>(resourcesPath) : nullptr;
}

// ---- variants ----

void LoadingBackgroundVariant::Describe(Fields& f) {
    FIELDS(name, source, tutorialOnly, gameModes, levels, scheduleType, startMonth, startDay, endMonth, endDay, specificYear, priority);
}

bool LoadingBackgroundVariant::Matches(const LoadingScreenArgs* args) const {
    if (!args) return !tutorialOnly && gameModes.empty() && levels.empty();
    if (tutorialOnly && !args->IsTutorial) return false;
    if (!gameModes.empty() && (!args->Mode || std::ranges::find(gameModes, *args->Mode) == gameModes.end())) return false;
    return levels.empty() || (args->LevelConfig && std::ranges::find(levels, args->LevelConfig) != levels.end());
}

bool LoadingBackgroundVariant::IsActiveAt(const std::tm& date) const {
    switch (scheduleType) {
        case ScheduleType::AlwaysActive: return true;
        case ScheduleType::DateRange: return IsInDateRange(date);
        case ScheduleType::SpecificDates: return IsInSpecificDateRange(date);
    }
    return false;
}

bool LoadingBackgroundVariant::IsInDateRange(const std::tm& date) const {
    int month = date.tm_mon + 1, day = date.tm_mday;
    bool sinceStart = month >= startMonth, untilEnd = month <= endMonth;
    if (startMonth <= endMonth ? !(sinceStart && untilEnd) : !(sinceStart || untilEnd)) return false;
    return (month != startMonth || day >= startDay) && (month != endMonth || day <= endDay);
}

bool LoadingBackgroundVariant::IsInSpecificDateRange(const std::tm& date) const {
    return (specificYear == 0 || specificYear == date.tm_year + 1900) && IsInDateRange(date);
}

bool LoadingBackgroundVariant::ValidateDateRange() const {
    auto within = [](int value, int high) { return value >= 1 && value <= high; };
    return within(startMonth, 12) && within(endMonth, 12) && within(startDay, 31) && within(endDay, 31);
}

// ---- the choice ----

ASSET(LoadingScreenConfigSO)
void LoadingScreenConfigSO::Describe(Fields& f) { FIELDS(defaultBackground, variants, preloadDaysInAdvance); }

const LoadingBackgroundSource* LoadingScreenConfigSO::GetBackgroundSource(const LoadingScreenArgs* args) const {
    const std::tm today = Time::LocalDate();
    const LoadingBackgroundVariant* best = nullptr;
    for (auto& v : variants)
        if (v.Matches(args) && v.IsActiveAt(today) && (!best || v.priority > best->priority)) best = &v;
    if (best) return best->GetSource();
    if (defaultBackground.HasSource()) return &defaultBackground;
    Logger::LogError("[LoadingScreenConfigSO] Default loading background is not configured.", Tags::UI);
    return nullptr;
}

std::string LoadingScreenConfigSO::GetCurrentBackgroundKey() const {
    auto* source = GetBackgroundSource();
    return source ? source->CacheKey() : "";
}

std::vector<const LoadingBackgroundVariant*> LoadingScreenConfigSO::GetVariantsToPreload() const {
    const std::tm today = Time::LocalDate();
    std::tm then = today;
    then.tm_mday += preloadDaysInAdvance;
    std::mktime(&then);                                   // normalises dates such as 32 January
    std::vector<const LoadingBackgroundVariant*> soon;
    for (auto& v : variants) if (v.IsActiveAt(today) || v.IsActiveAt(then)) soon.push_back(&v);
    return soon;
}
