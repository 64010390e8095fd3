// Where the engine's own messages go: standard error, and whoever listens (the playtest counts errors). Any thread may
// write; what others than the main thread write appears with the next frame, whole and in their order.
#pragma once
#include <functional>
#include <string>

enum class LogKind { Info, Warning, Error };
void Log(LogKind kind, const std::string& message);       // as it stands
void LogError(const std::string& message);
// The same message from the same place is written once, then counted. Used for faults that could come every frame.
void LogErrorOnce(const std::string& place, const std::string& message);
int LogErrorCount();                                      // errors so far, repeated ones included

using LogListener = void (*)(LogKind, const std::string&);
void SetLogListener(LogListener listener);

// For a log with more to it than a line: on another thread, it hands its writing to the main one.
bool OnMainThread();
void LogLater(std::function<void()> write);
void WriteLateLog();                                      // the frame loop calls it
