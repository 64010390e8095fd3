// Keeps an ad in stock for each placement: fetches it, tries again when that fails or the phone is offline, and shows it.
#pragma once
#include "engine/base/event.h"
#include "game/ads/IAdsService.h"
#include <map>

class AdPlacementIdSO;
class Component;

// The ids under which the advertising company knows a placement: it gives one for each system.
struct AdUnitConfig {
    Ref<AdPlacementIdSO> placement;
    std::string androidAdUnitId, iosAdUnitId;
    std::string testAdUnitId;                             // has no effect: nothing reads it
    void Describe(Fields& f);
};

class AdSupply final : public Thing {
public:
    AdSupply(Component* runner, std::shared_ptr<IAdsService> service, std::vector<AdUnitConfig> units, bool reloads = true)
        : _runner(runner), _service(std::move(service)), _units(std::move(units)), _reloads(reloads) {}

    // Replaces an ad that is loaded already. After many failures it does nothing for five minutes, unless the player has asked for the ad.
    void Load(const std::string& placement, AdType type = AdType::Rewarded, bool asked = false);
    void StopLoading();                                   // has to be called when the runner is switched off, which ends its routines
    bool IsFetching(const std::string& placement) const;  // false once it has given up
    bool IsReady(const std::string& placement) const;
    Answer<AdClosed> Show(const std::string& placement, AdType type = AdType::Rewarded);   // with `reloads`, the next one is fetched when it is over
    std::string ServiceName() const { const IAdsService& service = *_service; return TypeName(typeid(service).name()); }   // its class

    // What happens to the ads of a placement.
    static inline Event<const std::string&, AdType> OnAdLoadStarted, OnAdLoaded, OnAdShown, OnAdClosed, OnAdLoadSkippedNoNetwork;
    static inline Event<const std::string&, AdType, const std::string&> OnAdLoadFailed;   // the last argument is the error
    static inline Event<const std::string&, const std::string&, double> OnRewardEarned;   // passes the company's type and amount of the reward
    static inline Event<const std::string&, AdType, double, const std::string&> OnAdPaid;   // passes revenue and currency, also if the ad wasn't watched to its end

private:
    struct Slot {
        std::shared_ptr<IAd> ad;
        bool loading = false, showing = false;
        bool asked = false;                               // the player waits for the ad that is being fetched
        int retries = 0;                                  // attempts since the last ad that loaded
        RoutineHandle fetching;
    };
    Routine Fetch(std::string placement, AdType type, Slot& slot);
    std::string GetAdUnitId(const std::string& placement) const;   // empty if there is none for this system

    Component* _runner;                                   // this is the owner, which also runs the routines
    std::shared_ptr<IAdsService> _service;
    std::vector<AdUnitConfig> _units;
    bool _reloads;
    std::map<std::string, Slot> _slots;                   // routines keep references to slots, which a map never moves
};
