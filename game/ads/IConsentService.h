// Whether the law of the player's country requires consent to personalised ads, and the form that asks for it.
#pragma once
#include "engine/base/describe.h"
#include "engine/scene/answer.h"

ENUM(ConsentStatus, Unknown, NotRequired, Required, Obtained)
ENUM(ConsentGeography, Disabled, EEA, NotEEA, RegulatedUSState, Other)

class IConsentService {
public:
    virtual ~IConsentService() = default;
    // These two answer with an error text, or an empty one.
    virtual Answer<std::string> Update(ConsentGeography pretended) = 0;   // `pretended` is a region to test with. Disabled stands for the real one
    virtual Answer<std::string> ShowFormIfRequired() = 0; // answers once the player has closed the form
    virtual ConsentStatus Status() const = 0;
    virtual bool CanRequestAds() const = 0;
    virtual bool IsFormAvailable() const = 0;
    virtual bool IsPrivacyOptionsRequired() const = 0;    // if true, the player must be able to change his choice
    virtual void Reset() = 0;
};
