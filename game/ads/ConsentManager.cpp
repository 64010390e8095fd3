#include "game/ads/ConsentManager.h"
#include "engine/base/format.h"
#include "engine/storage/storage.h"
#include "game/ads/LocalAdsService.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/SingleInstance.h"

namespace {
constexpr float UpdateTimeLimit = 10, FormTimeLimit = 600;   // seconds; a player may read the form
constexpr const char* PurposesKey = "IABTCF_PurposeConsents";   // where consent forms leave their answers, one digit for each purpose
}

COMPONENT(ConsentManager)
void ConsentManager::Describe(Fields& f) {
    FIELDS(debugMode, debugGeography, resetOnStart);
    SHOW(_isConsentObtained);
}

void ConsentManager::Awake() {
    if (!BecomeInstance(this)) return;
    if (!_service) _service = std::make_unique<LocalConsentService>();
    if (!resetOnStart || Shipping) return;                // not later: the consent is requested in the same frame
    _service->Reset();
    Logger::LogInfo("[Consent] Consent state reset (debug)");
}

Answer<std::string> ConsentManager::RequestConsent() {
    Answer<std::string> over;
    StartRoutine(Ask(over));
    return over;
}

Routine ConsentManager::Ask(Answer<std::string> over) {
    Logger::LogInfo("[Consent] Requesting consent info...");
    Answer<std::string> updated = _service->Update(debugMode && !Shipping ? debugGeography : ConsentGeography::Disabled);
    co_await updated.Within(UpdateTimeLimit);
    std::string error = updated.Arrived() ? *updated : "no answer";
    if (!error.empty()) {
        error = "Consent update failed: " + error;
        Logger::LogWarning("[Consent] " + error);
        OnConsentError.Raise(error);
    } else {
        Note("", "[Consent] Status: {0}, CanRequestAds: {1}", EnumName(_service->Status()), CanRequestAds());
        if (_service->IsFormAvailable()) {
            Answer<std::string> closed = _service->ShowFormIfRequired();
            co_await closed.Within(FormTimeLimit);
            if (closed.Arrived() && !closed->empty()) Logger::LogWarning("[Consent] Form error: " + *closed);
            Note("", "[Consent] Complete. CanRequestAds: {0}", CanRequestAds());
        }
    }
    _isConsentObtained = true;
    over.Give(error);
    OnConsentComplete.Raise();
}

Answer<std::string> ConsentManager::ShowPrivacyOptions() {
    if (IsPrivacyOptionsRequired()) {
        Answer<std::string> closed = _service->ShowFormIfRequired();
        closed.Then(this, [](const std::string& error) { if (!error.empty()) Logger::LogError("[Consent] Privacy form error: " + error); });
        return closed;
    }
    Logger::LogInfo("[Consent] Privacy options not required in this region");
    Answer<std::string> none;
    none.Give("");
    return none;
}

bool ConsentManager::HasPersonalizedAdsConsent() const {
    std::string purposes = Preferences::GetString(PurposesKey);
    return purposes.empty() ? CanRequestAds() : purposes[0] == '1';
}
