// The app store's updates of the game itself. Answers may take long or never come. ServiceLocator::Get<IAppUpdateService>() is
// nullptr where there is no store.
#pragma once
#include "engine/base/describe.h"
#include "engine/scene/answer.h"

ENUM(UpdateAvailability, Unknown, NotAvailable, Available, InProgress)   // an update is InProgress if it began earlier and never finished
ENUM(UpdateStatus, Pending, Downloading, Downloaded, Installing)
ENUM(UpdateError, None, NotReachable, Refused, Timeout)   // Refused means that the player has said no
ENUM(AppUpdateMode, Immediate, Flexible)                  // for an Immediate update the player waits. A Flexible one is downloaded in the background, then installed

struct AppUpdateInfo {
    UpdateError error = UpdateError::None;
    UpdateAvailability availability = UpdateAvailability::Unknown;
    int availableVersionCode = 0, priority = 0;
    bool allowsImmediate = false, allowsFlexible = false;
    bool Allows(AppUpdateMode mode) const { return mode == AppUpdateMode::Flexible ? allowsFlexible : allowsImmediate; }
};

struct AppUpdateRequest {                                 // its values change while the update runs, on the main thread
    bool isDone = false;
    UpdateStatus status = UpdateStatus::Pending;
    UpdateError error = UpdateError::None;
    uint64_t bytesDownloaded = 0, totalBytesToDownload = 0;
};

class IAppUpdateService {
public:
    virtual ~IAppUpdateService() = default;
    virtual Answer<AppUpdateInfo> GetAppUpdateInfo() = 0;
    virtual std::shared_ptr<const AppUpdateRequest> StartUpdate(const AppUpdateInfo& info, AppUpdateMode mode) = 0;
    virtual Answer<UpdateError> CompleteUpdate() = 0;     // installs what was downloaded, and restarts the game
};
