#include "game/analytics/AnalyticsManager.h"
#include "engine/platform/device.h"
#include "game/analytics/AnalyticsEvent.h"
#include "game/analytics/AnalyticsService.h"

static void Send(const AnalyticsEvent& event) {
    if (auto* service = AnalyticsService::Instance.get()) service->Log(event);
}

// ---- runs and levels ----

void AnalyticsManager::LogRunStart(Text runId, Text levelName, Text characterId, Text petId, Text gameMode) {
    Send(AnalyticsEvent("run_start").With("run_id", runId).With("level_name", levelName).With("character_id", characterId)
        .WithIf(!petId.empty(), "pet_id", petId).With("game_mode", gameMode));
}
void AnalyticsManager::LogRunEnd(Text runId, Text reason, int score, float duration, int totalSegments, int totalLivesLost, int maxHardStreak, int totalBreathers) {
    Send(AnalyticsEvent("run_end").With("run_id", runId).With("reason", reason).With("score", score).With("duration", duration)
        .With("total_segments", totalSegments).With("total_lives_lost", totalLivesLost)
        .WithIf(maxHardStreak >= 0, "max_hard_streak", maxHardStreak).WithIf(totalBreathers >= 0, "total_breathers", totalBreathers));
}
void AnalyticsManager::LogLifeLost(Text cause, int livesRemaining, Text segmentTag, int hardStreak, float duration, Text templateName) {
    Send(AnalyticsEvent("life_lost").With("death_cause", cause).With("lives_remaining", livesRemaining).WithIf(!segmentTag.empty(), "segment_tag", segmentTag)
        .With("hard_streak", hardStreak).With("duration", duration).WithIf(!templateName.empty(), "prefab_name", templateName));
}
void AnalyticsManager::LogLevelStart(Text levelName, int levelIndex) {
    Send(AnalyticsEvent("level_start").With("level_name", levelName).WithIf(levelIndex >= 0, "level_index", levelIndex));
}
void AnalyticsManager::LogLevelComplete(Text levelName, int score, float duration, int levelIndex) {
    Send(AnalyticsEvent("level_complete").With("level_name", levelName).With("score", score).With("duration", duration)
        .WithIf(levelIndex >= 0, "level_index", levelIndex));
}
void AnalyticsManager::LogLevelFail(Text levelName, int score, float duration, Text reason) {
    Send(AnalyticsEvent("level_fail").With("level_name", levelName).With("score", score).With("duration", duration)
        .WithIf(!reason.empty(), "death_cause", reason));
}
void AnalyticsManager::LogReviveOfferShown(Text runId) { Send(AnalyticsEvent("revive_offer_shown").With("run_id", runId)); }
void AnalyticsManager::LogReviveUsed(Text runId, Text method) { Send(AnalyticsEvent("revive_used").With("run_id", runId).With("method", method)); }
void AnalyticsManager::LogReviveDeclined(Text runId) { Send(AnalyticsEvent("revive_declined").With("run_id", runId)); }

// ---- what is bought and earned ----

static AnalyticsEvent Purchase(const char* name, const std::string& itemId, const std::string& itemType, int price, const std::string& currency, bool isRealMoney) {
    return AnalyticsEvent(name).With("item_id", itemId).With("item_type", itemType).With("price", price).With("currency_type", currency).With("is_real_money", isRealMoney);
}
void AnalyticsManager::LogPurchaseStart(Text itemId, Text itemType, int price, Text currency, bool isRealMoney) {
    Send(Purchase("purchase_start", itemId, itemType, price, currency, isRealMoney));
}
void AnalyticsManager::LogPurchase(Text itemId, Text itemType, int price, Text currency, bool isRealMoney) {
    Send(Purchase("purchase_success", itemId, itemType, price, currency, isRealMoney));
}
void AnalyticsManager::LogPurchaseFail(Text itemId, Text reason) { Send(AnalyticsEvent("purchase_fail").With("item_id", itemId).With("error_message", reason)); }
void AnalyticsManager::LogCurrencyEarned(Text currencyType, int amount, Text source, int newBalance) {
    Send(AnalyticsEvent("currency_earned").With("currency_type", currencyType).With("amount", amount).With("source", source)
        .WithIf(newBalance >= 0, "balance", newBalance));
}
void AnalyticsManager::LogCurrencySpent(Text currencyType, int amount, Text itemId, Text itemType, int newBalance) {
    Send(AnalyticsEvent("currency_spent").With("currency_type", currencyType).With("amount", amount).With("item_id", itemId).With("item_type", itemType)
        .WithIf(newBalance >= 0, "balance", newBalance));
}
void AnalyticsManager::LogShopOpen() { Send(AnalyticsEvent("shop_open")); }

// ---- progress ----

void AnalyticsManager::LogUpgradePurchased(Text upgradeId, int level, int price, Text currency) {
    Send(AnalyticsEvent("upgrade_purchased").With("upgrade_id", upgradeId).With("upgrade_level", level).With("price", price).With("currency_type", currency));
}
void AnalyticsManager::LogCharacterUnlocked(Text characterId, Text source, int price) {
    Send(AnalyticsEvent("character_unlocked").With("character_id", characterId).With("source", source).WithIf(price > 0, "price", price));
}
void AnalyticsManager::LogCharacterSelected(Text characterId, Text source) {
    Send(AnalyticsEvent("character_selected").With("character_id", characterId).With("source", source));
}
void AnalyticsManager::LogPetUnlocked(Text petId, Text source, int price) {
    Send(AnalyticsEvent("pet_unlocked").With("pet_id", petId).With("source", source).WithIf(price > 0, "price", price));
}
void AnalyticsManager::LogPetEvolved(Text petId, int newStage) { Send(AnalyticsEvent("pet_evolved").With("pet_id", petId).With("stage", newStage)); }
void AnalyticsManager::LogPetHatched(Text eggId, Text petId) { Send(AnalyticsEvent("pet_hatched").With("egg_id", eggId).With("pet_id", petId)); }
void AnalyticsManager::LogAchievementUnlocked(Text achievementId) { Send(AnalyticsEvent("achievement_unlocked").With("item_id", achievementId)); }
void AnalyticsManager::LogTutorialStep(int stepIndex, Text stepName) { Send(AnalyticsEvent("tutorial_step").With("level_index", stepIndex).With("level_name", stepName)); }
void AnalyticsManager::LogTutorialComplete(float duration) { Send(AnalyticsEvent("tutorial_complete").With("duration", duration)); }
void AnalyticsManager::LogGameModeSelected(Text gameMode) { Send(AnalyticsEvent("game_mode_selected").With("game_mode", gameMode)); }

void AnalyticsManager::LogUIInteraction(Text screenName, Text buttonName, Text action) {
    Send(AnalyticsEvent("ui_interaction").With("screen_name", screenName).With("button_name", buttonName).With("action", action));
}

// ---- ads ----

void AnalyticsManager::LogAdRewardCompleted(Text placement, Text adType) {
    Send(AnalyticsEvent("ad_completed").With("ad_placement", placement).With("ad_type", adType));
}
void AnalyticsManager::LogAdRewardFailed(Text placement, Text adType, Text error) {
    Send(AnalyticsEvent("ad_failed").With("ad_placement", placement).With("ad_type", adType).WithIf(!error.empty(), "error_message", error));
}
void AnalyticsManager::LogAdRewardGranted(Text placement, Text rewardSummary) {
    Send(AnalyticsEvent("ad_reward_granted").With("ad_placement", placement).With("ad_type", "rewarded").WithIf(!rewardSummary.empty(), "item_id", rewardSummary));
}
void AnalyticsManager::LogAdInterstitialShown(Text placement) {
    Send(AnalyticsEvent("ad_interstitial_shown").With("ad_placement", placement).With("ad_type", "interstitial"));
}

// ---- the phone ----

void AnalyticsManager::LogFpsDrop(float minFps, float avgFps, float duration, Text sceneName) {
    Send(AnalyticsEvent("fps_drop").With("fps_min", minFps).With("fps_avg", avgFps).With("duration", duration).With("device_model", Device::model)
        .WithIf(!sceneName.empty(), "scene_name", sceneName));
}
void AnalyticsManager::LogMemoryWarning() { Send(AnalyticsEvent("memory_warning").With("device_model", Device::model)); }
void AnalyticsManager::LogLoadingTime(Text sceneName, float duration) { Send(AnalyticsEvent("loading_time").With("scene_name", sceneName).With("duration", duration)); }

void AnalyticsManager::SyncUserProperties(const UserProperties& player) {
    auto* service = AnalyticsService::Instance.get();
    if (!service) return;
    service->SetUserProperty("game_mode_preference", EnumName(player.gameModePreference));
    service->SetUserProperty("total_coins", std::to_string(player.totalCoins));
    service->SetUserProperty("total_runs", std::to_string(player.totalRuns));
    service->SetUserProperty("tutorial_completed", player.tutorialCompleted ? "True" : "False");
    service->SetUserProperty("unlocked_characters", std::to_string(player.unlockedCharacters));
}
