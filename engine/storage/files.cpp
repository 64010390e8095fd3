#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/storage/json.h"
#include "engine/storage/storage.h"
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <future>
#include <map>
#include <nlohmann/json.hpp>
#include <sys/file.h>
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
    if (DataPath().empty()) SetDataFolder(std::filesystem::temp_directory_path());
    return DataPath();
}

bool LockDataFolder() {
    const int file = ::open((DataFolder() + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);   // never closed, as that would release the lock
    return file < 0 || ::flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

std::string PlayersFolder(const std::string& game) {
    char* usual = SDL_GetPrefPath(game.c_str(), game.c_str());
    std::string path = usual ? usual : ".";
    SDL_free(usual);
    return path;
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

bool IsOnItsWay(const std::string& file) {
    std::error_code fault;
    return std::filesystem::file_size(file, fault) == 0 && !fault;
}

// Texts or error messages, by path.
using Texts = std::map<std::string, std::string>;

namespace {
constexpr double SecondsToNextTry = 5;                    // after a write that failed: the disk may be full for a long time
Texts waiting, beingWritten;                              // texts that aren't on the disk yet. The worker reads `beingWritten`
Texts faultsTold;                                         // errors already reported; cleared when that file could be written
std::future<Texts> worker;
double nextTry = 0, due = Infinity;                       // due: when the first waiting text must be written. All are written together

std::string PathOf(const std::string& name) { return std::filesystem::path(DataFolder()) / name; }

// At every moment the new text, the old one, or the old one as ".previous" is whole.
std::string ReplaceFile(const std::string& path, const std::string& text) {
    const std::string fresh = path + ".new";
    int file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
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
    if (written) {
        ::rename(path.c_str(), (path + ".previous").c_str());   // the first time there is none
        if (::rename(fresh.c_str(), path.c_str()) == 0) return "";
        fault = errno;
    }
    ::unlink(fresh.c_str());
    return std::generic_category().message(fault);
}
}

std::optional<std::string> (*TextStore::read)(const std::string&) = ReadWholeFile;
std::string (*TextStore::replace)(const std::string&, const std::string&) = ReplaceFile;
void (*TextStore::move)(const std::string&, const std::string&) = [](const std::string& path, const std::string& to) { ::rename(path.c_str(), to.c_str()); };
bool TextStore::isSlow = true;

static void StartWriting() {
    due = Infinity;
    beingWritten = std::exchange(waiting, {});
    worker = std::async(TextStore::isSlow ? std::launch::async : std::launch::deferred, [] {
        Texts faults;
        for (auto& [path, text] : beingWritten)
            if (std::string fault = TextStore::replace(path, text); !fault.empty()) faults[path] = fault;
        return faults;
    });
}

void FinishWriting() {
    if (!worker.valid()) return;
    Texts faults = worker.get(), told = std::exchange(faultsTold, faults), done = std::exchange(beingWritten, {});
    for (auto& [path, text] : done) {
        if (faults.contains(path)) waiting.try_emplace(path, std::move(text));   // unless a newer text is waiting
        else if (!waiting.contains(path)) OnSaved(std::filesystem::path(path).filename());
    }
    if (!faults.empty()) nextTry = Time::realtime + SecondsToNextTry;
    for (auto& [path, fault] : faults) {
        if (told.contains(path)) continue;
        std::string name = std::filesystem::path(path).filename();
        LogError(name + " could not be saved: " + fault);
        OnSaveFailed(name, fault);
    }
}

static bool IsThere(const std::string& path) {            // a file that can't be read is there, too
    std::error_code fault;
    return TextStore::read(path) || std::filesystem::exists(path, fault);
}

std::optional<std::string> ReadTextFile(const std::string& name, const std::function<bool(const std::string&)>& isWhole) {
    const std::string path = PathOf(name);
    for (auto* texts : {&waiting, &beingWritten})
        if (auto found = texts->find(path); found != texts->end()) return found->second;
    for (auto& file : {path, path + ".previous"}) {
        auto text = TextStore::read(file);
        if (text && (!isWhole || isWhole(*text))) return text;
        if (!text && !IsThere(file)) continue;
        std::string aside = file + ".damaged";
        if (IsThere(aside)) aside += "-again";            // the first one stays: it is the player's, and later ones may be a beginner's
        LogError(name + (text ? " is damaged" : " can't be read") + "; it is kept as " + aside);
        TextStore::move(file, aside);                     // or the next write would replace a good ".previous" with it
    }
    return std::nullopt;
}

bool WriteTextFile(const std::string& name, const std::string& text) {
    const std::string path = PathOf(name);
    FinishWriting();
    std::string fault = TextStore::replace(path, text);
    if (fault.empty()) waiting.erase(path);               // an older text, kept until this one is written
    else LogError(name + " could not be saved: " + fault);
    return fault.empty();
}

void SaveTextFile(const std::string& name, std::string text, float within) {
    const std::string path = PathOf(name);
    waiting[path] = std::move(text);
    if (!faultsTold.contains(path)) due = std::min(due, Time::realtime + within);
}

// ---- preferences ----

namespace {
constexpr const char* PreferencesFile = "preferences.json";
bool saveWanted = false, changed = false;                 // changed: since they were last passed to SaveTextFile

nlohmann::ordered_json& Values() {
    static auto* values = [] {
        auto* v = new nlohmann::ordered_json(nlohmann::ordered_json::object());
        ReadTextFile(PreferencesFile, [&](const std::string& text) {
            auto read = ParseJson(text);
            if (!read.is_object()) return false;
            *v = std::move(read);
            return true;
        });
        return v;
    }();
    return *values;
}
nlohmann::ordered_json& Change() { changed = true; return Values(); }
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
    float n = v.is_number() ? v.get<float>() : fallback;
    return std::isfinite(n) ? n : fallback;
}
std::string Preferences::GetString(const std::string& key, const std::string& fallback) {
    auto& v = ValueOf(key);
    return v.is_string() ? v.get<std::string>() : fallback;
}
void Preferences::SetInt(const std::string& key, int value) { Change()[key] = value; }
void Preferences::SetFloat(const std::string& key, float value) { Change()[key] = value; }
void Preferences::SetString(const std::string& key, const std::string& value) { Change()[key] = value; }
bool Preferences::Has(const std::string& key) { return Values().contains(key); }
void Preferences::Delete(const std::string& key) { Change().erase(key); }
void Preferences::Save() { saveWanted = true; }
bool Preferences::CantBeWritten() { return faultsTold.contains(PathOf(PreferencesFile)); }

// ---- when they are written ----

static void HandOnPreferences() {
    saveWanted = false;
    if (!std::exchange(changed, false)) return;
    SaveTextFile(PreferencesFile, Values().dump(1, ' ', false, nlohmann::ordered_json::error_handler_t::replace));
}

void StepStorage() {
    if (saveWanted) HandOnPreferences();
    if (worker.valid() && worker.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) return;
    FinishWriting();
    if (Time::realtime >= due || (!faultsTold.empty() && Time::realtime >= nextTry)) StartWriting();
}

bool FlushStorage() {
    HandOnPreferences();
    FinishWriting();
    if (!waiting.empty()) { StartWriting(); FinishWriting(); }
    return waiting.empty();
}
