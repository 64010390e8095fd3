// Brings the game from nothing to its first screen: the player signs in, the managers are created in their order, the store is
// asked for a newer version, and the profile is loaded. Outside services may never answer, so each has a time limit.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

ENUM(PostInitAction, None, InitializeAds)

class PreloaderConfigSO final : public Asset {
public:
    struct ManagerEntry {
        std::string prefab;                               // a template's name: it is only built behind the first picture
        PostInitAction postInitializeAction = PostInitAction::None;
        void Describe(Fields& f);
    };
    double signInTimeoutSeconds = 7;                      // the time limit of each of two attempts
    std::vector<ManagerEntry> managers;                   // created in this order
    void Describe(Fields& f);
};

class Preloader final : public Component {
public:
    static inline Event<> OnPreloadComplete;              // the profile is loaded

    struct StepTiming { std::string Name; double Ms; };
    std::vector<StepTiming> timings;                      // how long each manager took, then each step

    // Creates the managers that aren't there yet.
    static std::vector<StepTiming> InitializeManagersOrdered(const PreloaderConfigSO& config);

    void Start() override;
    void Describe(Fields& f);
private:
    Routine BootstrapSequence();
    Routine ReadManagers() const;
    Routine SignInToGooglePlayWithTimeout(bool& signedIn);
    Routine CheckForAppUpdate();
    void ShowFirstScreen() const;
    static bool ShouldAutoLaunchTutorial();

    Ref<PreloaderConfigSO> preloaderConfig;
};
