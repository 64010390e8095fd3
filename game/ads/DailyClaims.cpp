#include "game/ads/DailyClaims.h"
#include "engine/base/data.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/storage/storage.h"
#include "game/core/Saturate.h"
#include <algorithm>

DailyClaims::DailyClaims(std::string countKey, std::string dayKey, std::string lastTimeKey)
    : _countKey(std::move(countKey)), _dayKey(std::move(dayKey)), _lastTimeKey(std::move(lastTimeKey)) {}

static std::string DayOfClaims() { return Format("{0:yyyyMMdd}", Time::UtcDate()); }

int DailyClaims::Today() const {
    return Preferences::GetString(_dayKey) == DayOfClaims() ? std::max(0, Preferences::GetInt(_countKey)) : 0;
}

double DailyClaims::LastTime() const {
    double time;
    return ParseNumber(Preferences::GetString(_lastTimeKey), time) && time > 0 && time <= Time::utc ? time : 0;
}

double DailyClaims::CooldownLeft(double seconds) const {
    double last = LastTime();
    return last > 0 ? std::max(0., last + seconds - Time::utc) : 0;
}

void DailyClaims::Add() {
    Preferences::SetInt(_countKey, SaturatingAdd(Today(), 1));
    Preferences::SetString(_dayKey, DayOfClaims());
    Preferences::SetString(_lastTimeKey, Format("{0}", Time::utc));
    Preferences::Save();
}

void DailyClaims::Forget() {
    for (auto& key : {_countKey, _dayKey, _lastTimeKey}) Preferences::Delete(key);
    Preferences::Save();
}
