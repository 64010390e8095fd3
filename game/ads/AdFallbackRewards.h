// A smaller reward, a few times a day, when there was no ad, or it wasn't watched to its end.
#pragma once
#include <functional>
#include <string>

class AdFallbackRewards {
public:
    struct Config {
        static inline bool Enabled = true;
        static inline int MaxFallbacksPerDay = 3;
        static inline float CooldownSeconds = 300;
        static inline float RewardMultiplier = 0.5f;
    };
    static bool IsFallbackAvailable();
    static float GetCooldownRemaining();                  // seconds
    static int GetRemainingFallbacksToday();
    static int ClaimFallbackReward(int normalReward);     // returns the amount that the caller has to grant

    // Pays coins and calls one of the two: with the whole reward for a watched ad, or with the smaller one.
    static void ShowAdWithFallback(const std::string& placement, int normalReward, std::function<void(int amount)> onRewardGranted, std::function<void()> onNoReward);
};
