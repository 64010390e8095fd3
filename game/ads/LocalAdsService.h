// Local stand-ins for the ads and consent services: the ad is the game's own AdvertScreen, and consent isn't required.
// Both can also fail, be slow or never answer, as real ones do.
#pragma once
#include "game/ads/IAdsService.h"
#include "game/ads/IConsentService.h"

class LocalAdsService final : public IAdsService {
public:
    enum Mood { Ready, Fail, Slow, Silent, Broken };      // Broken: an ad comes, but it can't be shown
    static inline Mood mood = Ready;
    Answer<AdLoad> Load(const AdRequest& request) override;
};

class LocalConsentService final : public IConsentService {
public:
    Answer<std::string> Update(ConsentGeography pretended) override;
    Answer<std::string> ShowFormIfRequired() override;
    ConsentStatus Status() const override { return ConsentStatus::NotRequired; }
    bool CanRequestAds() const override { return true; }
    bool IsFormAvailable() const override { return false; }
    bool IsPrivacyOptionsRequired() const override { return false; }
    void Reset() override {}
};
