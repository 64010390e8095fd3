#include "engine/base/log.h"
#include "engine/storage/storage.h"
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <unistd.h>

// ---- files ----

static std::string& DataPath() { static auto* path = new std::string; return *path; }

void SetDataFolder(const std::string& path) {
    DataPath() = path;
    std::error_code fault;
    std::filesystem::create_directories(path, fault);
    if (fault) LogError("the folder for saved data can't be made: " + fault.message());
}

const std::string& DataFolder() {
    if (DataPath().empty()) {
        char* usual = SDL_GetPrefPath("Bitsprint", "Bitsprint");
        SetDataFolder(usual ? usual : ".");
        SDL_free(usual);
    }
    return DataPath();
}

const std::string& BakedFolder() {
    static const std::string folder = [] {
        char* program = SDL_GetBasePath();
        std::string path = std::string(program ? program : "./") + "baked";
        SDL_free(program);
        return path;
    }();
    return folder;
}

std::optional<std::string> ReadTextFile(const std::string& name) {
    return ReadWholeFile(std::filesystem::path(DataFolder()) / name);
}

bool WriteTextFile(const std::string& name, const std::string& text) {
    auto path = std::filesystem::path(DataFolder()) / name, fresh = path;
    fresh += ".new";
    int file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    size_t done = 0;
    while (file >= 0 && done < text.size()) {
        ssize_t n = ::write(file, text.data() + done, text.size() - done);
        if (n < 0 && errno == EINTR) continue;
        if (n <= 0) break;
        done += size_t(n);
    }
    bool written = file >= 0 && done == text.size() && ::fsync(file) == 0;
    int fault = errno;
    if (file >= 0) ::close(file);
    if (written && ::rename(fresh.c_str(), path.c_str()) == 0) return true;
    LogError(name + " could not be saved: " + std::strerror(written ? errno : fault));
    ::unlink(fresh.c_str());
    return false;
}

// ---- preferences ----

namespace {
constexpr const char* PreferencesFile = "preferences.json";
bool saveWanted = false;

nlohmann::ordered_json& Values() {
    static auto* values = [] {
        auto* v = new nlohmann::ordered_json(nlohmann::ordered_json::object());
        if (auto text = ReadTextFile(PreferencesFile)) {
            auto read = nlohmann::ordered_json::parse(*text, nullptr, false);
            if (read.is_object()) *v = std::move(read);
            else { LogError("the preferences can't be read; they start anew"); WriteTextFile(std::string(PreferencesFile) + ".broken", *text); }
        }
        return v;
    }();
    return *values;
}
const nlohmann::ordered_json& ValueOf(const std::string& key) {
    static const nlohmann::ordered_json absent;
    auto found = Values().find(key);
    return found == Values().end() ? absent : *found;
}
}

int Preferences::GetInt(const std::string& key, int fallback) {
    auto& v = ValueOf(key);
    return v.is_number() ? RoundHalfEven(v.get<double>()) : fallback;
}
float Preferences::GetFloat(const std::string& key, float fallback) {
    auto& v = ValueOf(key);
    return v.is_number() ? v.get<float>() : fallback;
}
std::string Preferences::GetString(const std::string& key, const std::string& fallback) {
    auto& v = ValueOf(key);
    return v.is_string() ? v.get<std::string>() : fallback;
}
void Preferences::SetInt(const std::string& key, int value) { Values()[key] = value; }
void Preferences::SetFloat(const std::string& key, float value) { Values()[key] = value; }
void Preferences::SetString(const std::string& key, const std::string& value) { Values()[key] = value; }
bool Preferences::Has(const std::string& key) { return Values().contains(key); }
void Preferences::Delete(const std::string& key) { Values().erase(key); }
void Preferences::Save() { saveWanted = true; }
void Preferences::Flush() {
    if (!std::exchange(saveWanted, false)) return;
    WriteTextFile(PreferencesFile, Values().dump(1, ' ', false, nlohmann::ordered_json::error_handler_t::replace));
}
