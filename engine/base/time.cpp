#include "engine/base/time.h"
#include <cmath>

double SystemUtc() {
    timespec now;
    timespec_get(&now, TIME_UTC);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

static std::tm DateOf(double utc, std::tm* (*split)(const time_t*, std::tm*)) {
    std::tm date{};
    time_t seconds = time_t(std::floor(utc));
    split(&seconds, &date);
    return date;
}

std::tm Time::UtcDate() { return DateOf(utc, gmtime_r); }
std::tm Time::LocalDate() { return DateOf(utc, localtime_r); }
