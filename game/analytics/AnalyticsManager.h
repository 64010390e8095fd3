// All analytics events of the game are logged through these functions. AnalyticsService passes them on to its providers.
#pragma once
#include "game/core/GameplayState.h"
#include <string>

// What kind of player this is.
struct UserProperties {
    GameMode gameModePreference;
    int totalCoins, totalRuns;
    bool tutorialCompleted;
    int unlockedCharacters;
};

class AnalyticsManager {
public:
    using Text = const std::string&;                      // parameters that default to "" are left out of the event if they are empty

    // ---- runs and levels ----
    static void LogRunStart(Text runId, Text levelName, Text characterId, Text petId, Text gameMode);
    static void LogRunEnd(Text runId, Text reason, int score, float duration, int totalSegments, int totalLivesLost, int maxHardStreak = -1, int totalBreathers = -1);
    static void LogLifeLost(Text cause, int livesRemaining, Text segmentTag = "", int hardStreak = 0, float duration = 0, Text templateName = "");
    static void LogLevelStart(Text levelName, int levelIndex = -1);
    static void LogLevelComplete(Text levelName, int score, float duration, int levelIndex = -1);
    static void LogLevelFail(Text levelName, int score, float duration, Text reason = "");
    static void LogReviveOfferShown(Text runId);
    static void LogReviveUsed(Text runId, Text method = "ad");
    static void LogReviveDeclined(Text runId);

    // ---- what is bought and earned ----
    static void LogPurchaseStart(Text itemId, Text itemType, int price, Text currency, bool isRealMoney);
    static void LogPurchase(Text itemId, Text itemType, int price, Text currency, bool isRealMoney);
    static void LogPurchaseFail(Text itemId, Text reason);
    static void LogCurrencyEarned(Text currencyType, int amount, Text source, int newBalance = -1);   // a balance of -1 is unknown
    static void LogCurrencySpent(Text currencyType, int amount, Text itemId, Text itemType, int newBalance = -1);
    static void LogShopOpen();

    // ---- progress ----
    static void LogUpgradePurchased(Text upgradeId, int level, int price, Text currency);
    static void LogCharacterUnlocked(Text characterId, Text source, int price = 0);
    static void LogCharacterSelected(Text characterId, Text source = "customization");
    static void LogPetUnlocked(Text petId, Text source, int price = 0);
    static void LogPetEvolved(Text petId, int newStage);
    static void LogPetHatched(Text eggId, Text petId);
    static void LogAchievementUnlocked(Text achievementId);
    static void LogTutorialStep(int stepIndex, Text stepName);
    static void LogTutorialComplete(float duration);
    static void LogGameModeSelected(Text gameMode);
    static void LogUIInteraction(Text screenName, Text buttonName, Text action = "click");

    // ---- ads ----
    static void LogAdRewardCompleted(Text placement, Text adType);
    static void LogAdRewardFailed(Text placement, Text adType, Text error = "");
    static void LogAdRewardGranted(Text placement, Text rewardSummary = "");
    static void LogAdInterstitialShown(Text placement);

    // ---- the phone ----
    static void LogFpsDrop(float minFps, float avgFps, float duration, Text sceneName = "");
    static void LogMemoryWarning();
    static void LogLoadingTime(Text sceneName, float duration);

    static void SyncUserProperties(const UserProperties& player);
};
