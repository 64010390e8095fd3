// Asks the app store whether there is a newer version of the game, and has it installed when it is newer by enough.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/IAppUpdateService.h"

class AppUpdateConfigSO final : public Asset {
public:
    AppUpdateMode updateMode = AppUpdateMode::Immediate;
    int minVersionCodeDiff = 0;                           // smaller updates are skipped
    bool enableDebugLogs = true;
    void Describe(Fields& f);
};

class AppUpdateManager final : public Component {
public:
    static inline Ref<AppUpdateManager> Instance;

    Routine CheckForUpdateAndWait();                      // ends in any case
    void CheckForUpdate() { StartRoutine(CheckForUpdateCoroutine()); }
    bool IsCheckComplete() const { return _isCheckComplete; }
    std::string GetDebugInfo() const;

    void Awake() override;
    void OnApplicationPause(bool paused) override;
    void Describe(Fields& f);
private:
    Routine CheckForUpdateCoroutine();
    Routine CheckOnResume();
    Routine AskForInfo(UpdateError& error);               // fills _updateInfo if it is empty
    Routine StartUpdateFlow();
    Routine InstallDownloaded(UpdateError& error);
    const AppUpdateConfigSO& Config() const;
    template <class... Args> void Log(const char* format, const Args&... args) const;

    Ref<AppUpdateConfigSO> config;
    std::optional<AppUpdateInfo> _updateInfo;             // what the app store has answered last
    bool _isUpdateInProgress = false, _isCheckComplete = false;
};
