// Where ads come from: an advertising company, or the game's own stand-in. It may answer on any thread, late, or never.
#pragma once
#include "engine/base/describe.h"
#include "engine/scene/answer.h"

ENUM(AdType, Rewarded, Interstitial)

struct AdRequest {
    std::string placement;
    std::string adUnitId;                                 // the company's own id of the placement. Empty: its test ad of this type is wanted
    AdType type = AdType::Rewarded;
    bool personalised = false;                            // only with the player's consent
};

struct AdClosed {
    bool earned = false;                                  // it was watched to its end
    std::string error;                                    // why it could not be shown
    double revenue = 0;                                   // the amount that the advertising company reports, in `currency`
    std::string currency;                                 // such as "EUR"
    std::string rewardType;                               // the reward that the company has for this ad. The game pays its own
    double rewardAmount = 0;
};

// An ad that has been loaded. Releasing it discards the ad.
class IAd {
public:
    virtual ~IAd() = default;
    virtual bool CanShow() const = 0;                     // ads expire
    virtual Answer<AdClosed> Show() = 0;                  // to be called once; covers the whole game
};

struct AdLoad {
    std::shared_ptr<IAd> ad;
    std::string error;                                    // says why there is no ad
};

class IAdsService {
public:
    virtual ~IAdsService() = default;
    // Called before the first Load. The ids are those that the company has for phones which are to get test ads only.
    virtual void UseTestDevices(const std::vector<std::string>&) {}
    virtual Answer<AdLoad> Load(const AdRequest& request) = 0;
};
