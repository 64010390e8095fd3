// Stands in for the app store where there is none. By default it has no newer version. It can fail, be slow or never answer, also
// in the middle of a download.
#pragma once
#include "engine/scene/component.h"
#include "game/core/IAppUpdateService.h"
#include "game/core/ServiceMood.h"

class LocalAppUpdateService final : public Component, public IAppUpdateService {
public:
    ServiceMood mood = ServiceMood::Answers, downloadMood = ServiceMood::Answers;
    float delay = 0, downloadTime = 1;                    // seconds
    int newestVersion = 0;
    UpdateAvailability unfinished = UpdateAvailability::Unknown;   // InProgress: an update that was broken off

    Answer<AppUpdateInfo> GetAppUpdateInfo() override;
    std::shared_ptr<const AppUpdateRequest> StartUpdate(const AppUpdateInfo& info, AppUpdateMode mode) override;
    Answer<UpdateError> CompleteUpdate() override;

    void Awake() override;
    void Describe(Fields& f);
private:
    Routine Download(std::shared_ptr<AppUpdateRequest> request, AppUpdateMode mode);
};
