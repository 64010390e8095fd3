#include "engine/base/time.h"
#include <chrono>
#include <cmath>
#include <utility>

double SystemUtc() {
    timespec now;
    timespec_get(&now, TIME_UTC);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

int64_t Stopwatch::Now() {
    return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
double Stopwatch::Restart() {
    int64_t now = Now();
    return double(now - std::exchange(_start, now)) * 1e-6;
}

static std::tm DateOf(double utc, std::tm* (*split)(const time_t*, std::tm*)) {
    std::tm date{};
    time_t seconds = time_t(std::floor(utc));
    split(&seconds, &date);
    return date;
}

std::tm Time::UtcDate() { return DateOf(utc, gmtime_r); }
std::tm Time::LocalDate() { return DateOf(utc, localtime_r); }
