#include "engine/base/log.h"
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

namespace {
int errors = 0;
LogListener logListener = nullptr;
std::unordered_map<std::string, int> faults;              // by place and message

const std::thread::id mainThread = std::this_thread::get_id();
struct LateLog { std::mutex lock; std::vector<std::function<void()>> writes; };
LateLog& Late() { static auto* late = new LateLog; return *late; }   // the log outlives every thread
}

bool OnMainThread() { return std::this_thread::get_id() == mainThread; }

void LogLater(std::function<void()> write) {
    auto& [lock, writes] = Late();
    std::lock_guard hold(lock);
    static bool atTheEnd = !std::atexit(WriteLateLog);   // this writes messages that come after the last frame
    (void)atTheEnd;
    writes.push_back(std::move(write));
}

void WriteLateLog() {
    auto& [lock, writes] = Late();
    std::vector<std::function<void()>> due;
    {
        std::lock_guard hold(lock);
        due.swap(writes);
    }
    for (auto& write : due) write();
}

void Log(LogKind kind, const std::string& message) {
    if (!OnMainThread()) return LogLater([=] { Log(kind, message); });
    errors += kind == LogKind::Error;
    if (!logListener || !logListener(kind, message)) std::fprintf(stderr, "%s\n", message.c_str());
}

void LogError(const std::string& message) { Log(LogKind::Error, message); }

void LogErrorOnce(const std::string& place, const std::string& message) {
    if (!OnMainThread()) return LogLater([=] { LogErrorOnce(place, message); });
    if (faults[place + '\n' + message]++ == 0) Log(LogKind::Error, place + ": " + message);
    else errors++;
}

int LogErrorCount() { return errors; }
LogListener SetLogListener(LogListener listener) { return std::exchange(logListener, listener); }
