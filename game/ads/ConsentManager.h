// Asks the player, where he must be asked, whether ads may be made for him.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/ads/IConsentService.h"

class ConsentManager final : public Component {
public:
    static inline Ref<ConsentManager> Instance;

    // Arrives once the player was asked, or needn't be, with what went wrong. It never keeps ads from starting.
    Answer<std::string> RequestConsent();
    Answer<std::string> ShowPrivacyOptions();             // the form again, where the law wants it

    bool CanRequestAds() const { return _service->CanRequestAds(); }
    bool IsPrivacyOptionsRequired() const { return _service->IsPrivacyOptionsRequired(); }
    bool IsConsentObtained() const { return _isConsentObtained; }   // the exchange is over, whatever came of it
    bool HasPersonalizedAdsConsent() const;

    Event<> OnConsentComplete;
    Event<const std::string&> OnConsentError;

    void Use(std::unique_ptr<IConsentService> service) { _service = std::move(service); }
    void Awake() override;
    void Start() override;
    void Describe(Fields& f);

private:
    Routine Ask(Answer<std::string> over);

    bool debugMode = false, resetOnStart = false;         // not in a build for players
    ConsentGeography debugGeography = ConsentGeography::EEA;

    std::unique_ptr<IConsentService> _service;
    bool _isConsentObtained = false;
};
