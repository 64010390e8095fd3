// Whether the law of the player's country asks for his consent to ads made for him, and the form to ask him with.
#pragma once
#include "engine/base/describe.h"
#include "engine/scene/answer.h"

ENUM(ConsentStatus, Unknown, NotRequired, Required, Obtained)
ENUM(ConsentGeography, Disabled, EEA, NotEEA, RegulatedUSState, Other)

class IConsentService {
public:
    virtual ~IConsentService() = default;
    // These two answer with what went wrong, or nothing.
    virtual Answer<std::string> Update(ConsentGeography pretended) = 0;   // Disabled: where the phone is
    virtual Answer<std::string> ShowFormIfRequired() = 0; // once the player has closed it
    virtual ConsentStatus Status() const = 0;
    virtual bool CanRequestAds() const = 0;
    virtual bool IsFormAvailable() const = 0;
    virtual bool IsPrivacyOptionsRequired() const = 0;    // there must be a way to change one's mind
    virtual void Reset() = 0;
};
