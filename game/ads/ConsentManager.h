// Asks the player for consent to personalised ads, where the law requires it.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/ads/IConsentService.h"

class ConsentManager final : public Component {
public:
    static inline Ref<ConsentManager> Instance;

    // Arrives when the player has answered or needn't be asked, with an error text or "". Ads start in either case.
    Answer<std::string> RequestConsent();
    Answer<std::string> ShowPrivacyOptions();             // shows the form only if an answer is still required

    bool CanRequestAds() const { return _service->CanRequestAds(); }
    bool IsPrivacyOptionsRequired() const { return _service->IsPrivacyOptionsRequired(); }
    bool IsConsentObtained() const { return _isConsentObtained; }   // true once the request has ended, with consent or without
    bool HasPersonalizedAdsConsent() const;

    Event<> OnConsentComplete;
    Event<const std::string&> OnConsentError;

    void Use(std::unique_ptr<IConsentService> service) { _service = std::move(service); }
    void Awake() override;
    void Describe(Fields& f);

private:
    Routine Ask(Answer<std::string> over);

    bool debugMode = false, resetOnStart = false;         // not in a build for players
    ConsentGeography debugGeography = ConsentGeography::EEA;

    std::unique_ptr<IConsentService> _service;
    bool _isConsentObtained = false;
};
