#include "game/core/LocalAppUpdateService.h"
#include "engine/base/time.h"
#include "engine/platform/device.h"
#include "game/core/ServiceLocator.h"

static constexpr uint64_t DownloadSize = 40'000'000;

COMPONENT(LocalAppUpdateService)
void LocalAppUpdateService::Describe(Fields& f) { FIELDS(mood, downloadMood, delay, downloadTime, newestVersion, unfinished); }
void LocalAppUpdateService::Awake() { ServiceLocator::Register<IAppUpdateService>(this); }

Answer<AppUpdateInfo> LocalAppUpdateService::GetAppUpdateInfo() {
    Answer<AppUpdateInfo> answer;
    if (mood == ServiceMood::Silent) return answer;
    AppUpdateInfo info{.availability = unfinished, .availableVersionCode = newestVersion, .allowsImmediate = true, .allowsFlexible = true};
    if (unfinished == UpdateAvailability::Unknown)
        info.availability = newestVersion > Device::versionCode ? UpdateAvailability::Available : UpdateAvailability::NotAvailable;
    if (mood == ServiceMood::Fails) info = {.error = UpdateError::NotReachable};
    answer.GiveAfter(delay, info);
    return answer;
}

std::shared_ptr<const AppUpdateRequest> LocalAppUpdateService::StartUpdate(const AppUpdateInfo&, AppUpdateMode mode) {
    auto request = std::make_shared<AppUpdateRequest>();
    request->totalBytesToDownload = DownloadSize;
    StartRoutine(Download(request, mode));
    return request;
}

Routine LocalAppUpdateService::Download(std::shared_ptr<AppUpdateRequest> request, AppUpdateMode mode) {
    request->status = UpdateStatus::Downloading;
    for (float time = 0; time < downloadTime; time += Time::unscaledDeltaTime) {
        bool stops = downloadMood != ServiceMood::Answers && time > downloadTime / 2;
        if (stops && downloadMood == ServiceMood::Silent) co_return;
        if (stops) { request->error = UpdateError::NotReachable; request->isDone = true; co_return; }
        request->bytesDownloaded = uint64_t(double(DownloadSize) * time / downloadTime);
        co_await NextFrame();
    }
    request->bytesDownloaded = DownloadSize;
    request->status = mode == AppUpdateMode::Flexible ? UpdateStatus::Downloaded : UpdateStatus::Installing;
    request->isDone = true;
}

// Nothing can be installed here.
Answer<UpdateError> LocalAppUpdateService::CompleteUpdate() {
    Answer<UpdateError> answer;
    if (mood != ServiceMood::Silent) answer.GiveAfter(delay, mood == ServiceMood::Fails ? UpdateError::NotReachable : UpdateError::None);
    return answer;
}
