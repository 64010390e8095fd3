// Which picture the loading screen shows: the best of its variants that fits what is loaded and today's date.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/GameplayState.h"
#include <ctime>

class LevelConfigSO;
struct LoadingScreenArgs;
class Sprite;

ENUM(LoadingBackgroundSourceType, None, ResourcesPath, AddressableKey);   // an addressable key names a download, which can't be loaded yet

struct LoadingBackgroundSource {
    LoadingBackgroundSourceType sourceType = LoadingBackgroundSourceType::ResourcesPath;
    std::string resourcesPath, addressableKey;

    bool HasSource() const { return !CacheKey().empty(); }
    std::string CacheKey() const;                         // "res:city-core"; empty without a usable source
    Sprite* LoadResourcesSprite() const;                  // nullptr when there is none
    static LoadingBackgroundSource FromResourcesPath(const std::string& path) { return {.resourcesPath = path}; }
    static LoadingBackgroundSource FromAddressableKey(const std::string& key) { return {LoadingBackgroundSourceType::AddressableKey, "", key}; }
    void Describe(Fields& f);
};

ENUM(ScheduleType, AlwaysActive, DateRange, SpecificDates);   // a range of days in every year, or in one

struct LoadingBackgroundVariant {
    std::string name;                                     // only for readers of the asset
    LoadingBackgroundSource source;
    bool tutorialOnly = false;
    std::vector<GameMode> gameModes;                      // if empty, all modes fit
    std::vector<Ref<LevelConfigSO>> levels;               // if empty, all levels fit
    ScheduleType scheduleType = ScheduleType::DateRange;
    int startMonth = 1, startDay = 1, endMonth = 1, endDay = 31;   // both days included; it may go on over the new year
    int specificYear = 0;                                 // 0: every year
    int priority = 0;

    bool Matches(const LoadingScreenArgs* args) const;    // with nullptr, nothing is known of the load
    bool IsActiveAt(const std::tm& date) const;
    bool IsInDateRange(const std::tm& date) const;
    bool IsInSpecificDateRange(const std::tm& date) const;
    bool ValidateDateRange() const;
    const LoadingBackgroundSource* GetSource() const { return source.HasSource() ? &source : nullptr; }
    void Describe(Fields& f);
};

class LoadingScreenConfigSO final : public Asset {
public:
    LoadingBackgroundSource defaultBackground;
    std::vector<LoadingBackgroundVariant> variants;       // the first of the highest priority counts
    int preloadDaysInAdvance = 1;

    const LoadingBackgroundSource* GetBackgroundSource(const LoadingScreenArgs* args = nullptr) const;   // may be nullptr
    std::string GetCurrentBackgroundKey() const;
    std::vector<const LoadingBackgroundVariant*> GetVariantsToPreload() const;   // the variants for today and `preloadDaysInAdvance` days later, whatever is loaded
    void Describe(Fields& f);
};
