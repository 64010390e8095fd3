#include "engine/base/log.h"
#include <cstdio>
#include <unordered_map>

namespace {
int errors = 0;
LogListener logListener = nullptr;
std::unordered_map<std::string, int> faults;              // by place and message
}

void Log(LogKind kind, const std::string& message) {
    errors += kind == LogKind::Error;
    std::fprintf(stderr, "%s\n", message.c_str());
    if (logListener) logListener(kind, message);
}

void LogError(const std::string& message) { Log(LogKind::Error, message); }

void LogErrorOnce(const std::string& place, const std::string& message) {
    if (faults[place + '\n' + message]++ == 0) Log(LogKind::Error, place + ": " + message);
    else errors++;
}

int LogErrorCount() { return errors; }
void SetLogListener(LogListener listener) { logListener = listener; }
