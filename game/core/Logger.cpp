#include "game/core/Logger.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/storage/storage.h"
#include <fstream>

namespace {
constexpr std::string_view LineFormat = "{0}{1} {2} ({3}:{4}::{5})";

// "void Door::Open(int)" gives "Open".
std::string_view MemberName(std::string_view function) {
    size_t end = function.find('(');
    while (end != function.npos && function.substr(end).starts_with("(anonymous")) end = function.find('(', end + 1);   // as Clang writes it
    function = function.substr(0, end);
    return function.substr(function.find_last_of(" :*&") + 1);
}

struct Severity { LogKind kind; const char* mark; };
constexpr Severity Severities[] = {{LogKind::Info, "[DEBUG]"}, {LogKind::Info, "[INFO]"}, {LogKind::Warning, "[WARN]"}, {LogKind::Error, "[ERROR]"}};

void LogInternal(Logger::LogLevel level, std::string_view message, std::string_view tag, const Logger::Here& at) {
    if (!OnMainThread())                                  // the level, the tags and the file belong to the main thread
        return LogLater([=, message = std::string(message), tag = std::string(tag)] { LogInternal(level, message, tag, at); });
    if (level < Logger::CurrentLevel || (level < Logger::LogLevel::Warning && !Logger::IsTagEnabled(tag))) return;
    auto [kind, mark] = Severities[int(level)];
    std::string_view file = at.file_name();
    file = file.substr(file.find_last_of("/\\") + 1);
    std::string line = Format(LineFormat, mark, tag.empty() ? "" : "[" + std::string(tag) + "]", message, file, at.line(), MemberName(at.function_name()));
    Log(kind, line);
    if (!Logger::LogToFile) return;
    std::string path = Logger::logFilePath.empty() ? DataFolder() + "/game.log" : Logger::logFilePath;
    std::ofstream(path, std::ios::app) << line << "\n";
}
}

void Logger::LogError(std::string_view message, std::string_view tag, Here at) { LogInternal(LogLevel::Error, message, tag, at); }
void Logger::LogWarning(std::string_view message, std::string_view tag, Here at) { LogInternal(LogLevel::Warning, message, tag, at); }
void Logger::LogInfo(std::string_view message, std::string_view tag, Here at) { LogInternal(LogLevel::Info, message, tag, at); }
#ifndef SHIPPING
void Logger::LogDebug(std::string_view message, std::string_view tag, Here at) { LogInternal(LogLevel::Debug, message, tag, at); }
#endif

void Logger::DisableTag(std::string_view tag) {
    if (auto found = EnabledTags.find(tag); found != EnabledTags.end()) EnabledTags.erase(found);
}
