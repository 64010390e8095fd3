// How often something was claimed today (UTC) and when last, kept over restarts. The player may set his clock back: then
// what lies in the future never happened.
#pragma once
#include <string>

class DailyClaims {
public:
    DailyClaims(std::string countKey, std::string dayKey, std::string lastTimeKey);   // of the preferences
    int Today() const;
    double LastTime() const;                              // UTC; 0 for none
    double CooldownLeft(double seconds) const;            // of so many after the last one
    void Add();
    void Forget();
private:
    std::string _countKey, _dayKey, _lastTimeKey;
};
