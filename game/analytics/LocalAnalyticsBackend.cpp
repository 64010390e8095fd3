#include "game/analytics/LocalAnalyticsBackend.h"
#include "engine/base/format.h"
#include "engine/storage/storage.h"
#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

LocalAnalyticsBackend::LocalAnalyticsBackend() : _path(DataFolder() + "/" + FileName) {}

void LocalAnalyticsBackend::LogEvent(const AnalyticsEvent& event, const std::tm& when) {
    Write(Format("{0:yyyy-MM-dd HH:mm:ss}  {1}", when, event.ToString()));
}
void LocalAnalyticsBackend::SetUserProperty(const std::string& name, const std::string& value) { Write("user: " + name + "=" + value); }
void LocalAnalyticsBackend::SetUserId(const std::string& userId) { Write("user: " + userId); }

void LocalAnalyticsBackend::Behave() const {
    std::this_thread::sleep_for(std::chrono::duration<float>(delay.load()));
    while (mood == ServiceMood::Silent) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    if (mood == ServiceMood::Fails) throw std::runtime_error("no connection");
}

void LocalAnalyticsBackend::Write(const std::string& line) {
    Behave();
    std::error_code none;                                 // set while there is no file yet
    const auto size = std::filesystem::file_size(_path, none);
    if (!none && size + line.size() >= MostBytes) std::filesystem::rename(_path, _path + ".previous");
    std::ofstream file(_path, std::ios::app);
    if (!(file << line << '\n' << std::flush)) throw std::runtime_error(_path + " can't be written");
}
