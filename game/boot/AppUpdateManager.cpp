#include "game/boot/AppUpdateManager.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/platform/device.h"
#include "game/core/Logger.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"

// Seconds without an answer, or without progress of the download, after which the update is given up.
static constexpr float AnswerLimit = 5, DownloadLimit = 30;

ASSET(AppUpdateConfigSO)
void AppUpdateConfigSO::Describe(Fields& f) { FIELDS(updateMode, minVersionCodeDiff, enableDebugLogs); }

COMPONENT(AppUpdateManager)
void AppUpdateManager::Describe(Fields& f) {
    FIELDS(config);
    SHOW(_isUpdateInProgress, _isCheckComplete);
}

const AppUpdateConfigSO& AppUpdateManager::Config() const {
    static const AppUpdateConfigSO usual;
    return config ? *config : usual;
}

template <class... Args> void AppUpdateManager::Log(const char* format, const Args&... args) const {
    if (Config().enableDebugLogs && Logger::IsInfoEnabled()) Logger::LogInfo("[AppUpdate] " + Format(format, args...));
}

void AppUpdateManager::Awake() {
    if (!BecomeInstance(this)) return;
    if (!config) Log("AppUpdateConfigSO not assigned! Assign it on the prefab.");
    Log("AppUpdateManager initialized");
}

// ---- the check ----

Routine AppUpdateManager::CheckForUpdateAndWait() {
    _isCheckComplete = false;
    co_await CheckForUpdateCoroutine();
    _isCheckComplete = true;
}

Routine AppUpdateManager::CheckForUpdateCoroutine() {
    if (!ServiceLocator::Get<IAppUpdateService>()) {
        Log("Skipping update check (not a real Android device).");
        _isCheckComplete = true;
        co_return;
    }
    if (_isUpdateInProgress) {
        Log("Update check already in progress");
        co_return;
    }
    _isUpdateInProgress = true;
    Log("Checking for updates...");
    UpdateError error;
    co_await AskForInfo(error);

    bool wanted = false;
    if (error != UpdateError::None) Log("Failed to get update info: {0}", EnumName(error));
    else if (_updateInfo->availability == UpdateAvailability::InProgress) {
        Log("Stalled update detected, resuming Immediate update flow...");
        wanted = true;
    } else if (_updateInfo->availability == UpdateAvailability::Available) {
        int installed = Device::versionCode, available = _updateInfo->availableVersionCode, newer = available - installed;
        if (!installed) Log("Failed to get version code: nothing has set Device::versionCode");
        Log("Update available! Current: {0}, Available: {1}, Diff: {2}", installed, available, newer);
        wanted = newer >= Config().minVersionCodeDiff;
        if (wanted) Log("Starting {0} update flow...", EnumName(Config().updateMode));
        else Log("Version difference ({0}) is less than minimum required ({1}). Skipping update.", newer, Config().minVersionCodeDiff);
    } else Log("No update available. Status: {0}", EnumName(_updateInfo->availability));

    _isUpdateInProgress = false;
    if (wanted) co_await StartUpdateFlow(); else _isCheckComplete = true;
}

Routine AppUpdateManager::AskForInfo(UpdateError& error) {
    Answer<AppUpdateInfo> info = ServiceLocator::Get<IAppUpdateService>()->GetAppUpdateInfo();
    co_await info.Within(AnswerLimit);
    error = info.Arrived() ? info->error : UpdateError::Timeout;
    if (error == UpdateError::None) _updateInfo = *info;
}

// ---- the update ----

Routine AppUpdateManager::StartUpdateFlow() {
    _isUpdateInProgress = true;
    auto request = ServiceLocator::Get<IAppUpdateService>()->StartUpdate(*_updateInfo, Config().updateMode);
    UpdateError error = UpdateError::None;
    uint64_t bytes = 0;
    for (double lastNews = Time::realtime; !request->isDone && error == UpdateError::None;) {
        if (const uint64_t before = std::exchange(bytes, request->bytesDownloaded); before != bytes) lastNews = Time::realtime;
        if (request->status == UpdateStatus::Downloading) {
            double part = request->totalBytesToDownload ? double(bytes) / double(request->totalBytesToDownload) : 0;
            Log("Downloading: {0:P0} ({1}/{2} bytes)", part, bytes, request->totalBytesToDownload);
        }
        if (Time::realtime - lastNews > DownloadLimit) error = UpdateError::Timeout;
        else co_await NextFrame();
    }
    if (request->isDone) error = request->error;
    if (error != UpdateError::None) {
        Log("Update failed: {0}", EnumName(error));
        _isUpdateInProgress = false;
        co_return;
    }
    Log("Update finished with status: {0}", EnumName(request->status));
    if (Config().updateMode == AppUpdateMode::Flexible && request->status == UpdateStatus::Downloaded) {
        Log("Update downloaded. Calling CompleteUpdate() to install...");
        co_await InstallDownloaded(error);
        if (error != UpdateError::None) Log("CompleteUpdate failed: {0}", EnumName(error));
        else Log("CompleteUpdate successful. App will restart to apply update.");
    }
    _isUpdateInProgress = false;
    _isCheckComplete = true;
}

Routine AppUpdateManager::InstallDownloaded(UpdateError& error) {
    Answer<UpdateError> installed = ServiceLocator::Get<IAppUpdateService>()->CompleteUpdate();
    co_await installed.Within(AnswerLimit);
    error = installed.Arrived() ? *installed : UpdateError::Timeout;
}

// ---- back in the foreground ----

void AppUpdateManager::OnApplicationPause(bool paused) {
    if (!paused && ServiceLocator::Get<IAppUpdateService>()) StartRoutine(CheckOnResume());
}

Routine AppUpdateManager::CheckOnResume() {
    if (_isUpdateInProgress) co_return;
    UpdateError error;
    co_await AskForInfo(error);
    if (error != UpdateError::None || _isUpdateInProgress) co_return;   // another check may have begun meanwhile
    if (_updateInfo->availability == UpdateAvailability::InProgress) {
        Log("Resume: stalled Immediate update detected, restarting flow...");
        co_await StartUpdateFlow();
    } else if (Config().updateMode == AppUpdateMode::Flexible && _updateInfo->availability == UpdateAvailability::Available) {
        Log("Resume: flexible update available, prompting install...");
        co_await InstallDownloaded(error);
        if (error != UpdateError::None) Log("Resume CompleteUpdate failed: {0}", EnumName(error));
    }
}

// ---- for developers ----

std::string AppUpdateManager::GetDebugInfo() const {
    if (!_updateInfo) return "No update info available. Call CheckForUpdate() first.";
    return Format("Update Availability: {0}\nAvailable Version: {1}\nCurrent Version: {2}\nUpdate Allowed: {3}\nUpdate Priority: {4}\nUpdate in Progress: {5}",
        EnumName(_updateInfo->availability), _updateInfo->availableVersionCode, Device::versionCode, _updateInfo->Allows(Config().updateMode),
        _updateInfo->priority, _isUpdateInProgress);
}
