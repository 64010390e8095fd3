// How often something was claimed today (UTC) and when last, kept over restarts. Times in the future are ignored, as the player
// may have set his clock back.
#pragma once
#include <string>

class DailyClaims {
public:
    DailyClaims(std::string countKey, std::string dayKey, std::string lastTimeKey);   // all three are keys of the preferences
    int Today() const;
    double LastTime() const;                              // UTC; 0 if there was none
    double CooldownLeft(double seconds) const;            // returns the seconds that are left of a cooldown of this length
    void Add();
    void Forget();
private:
    std::string _countKey, _dayKey, _lastTimeKey;
};
