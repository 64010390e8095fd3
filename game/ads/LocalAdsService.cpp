#include "game/ads/LocalAdsService.h"
#include "game/core/calls.h"
#include "game/ui/ScreenNames.h"

namespace {
constexpr float Quick = 0.5f, Slow = 6;                   // seconds until an answer

template <class T> Answer<T> AnswerInMood(T good, T bad) {
    Answer<T> answer;
    const auto mood = LocalAdsService::mood;
    if (mood != LocalAdsService::Silent) answer.GiveAfter(mood == LocalAdsService::Slow ? Slow : Quick, mood == LocalAdsService::Fail ? bad : good);
    return answer;
}

struct LocalAd final : IAd {
    bool CanShow() const override { return true; }
    Answer<AdClosed> Show() override {
        Answer<AdClosed> closed;
        if (LocalAdsService::mood == LocalAdsService::Broken) closed.Give({.error = "The ad is broken"});
        else ShowScreen(ScreenNames::Advert, closed);     // the screen gives the answer
        return closed;
    }
};
}

Answer<AdLoad> LocalAdsService::Load(const AdRequest&) { return AnswerInMood<AdLoad>({std::make_shared<LocalAd>(), ""}, {nullptr, "No fill"}); }
Answer<std::string> LocalConsentService::Update(ConsentGeography) { return AnswerInMood<std::string>("", "No connection"); }
Answer<std::string> LocalConsentService::ShowFormIfRequired() { return AnswerInMood<std::string>("", "No connection"); }
