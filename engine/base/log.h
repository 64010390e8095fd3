// The engine's log: one listener, and standard error. Any thread may write; messages of
// background threads appear with the next frame, whole and in order.
#pragma once
#include <functional>
#include <string>

enum class LogKind { Info, Warning, Error };
void Log(LogKind kind, const std::string& message);       // writes the message unchanged
void LogError(const std::string& message);
// The same message from the same place is written once, then counted. Used for faults that could come every frame.
void LogErrorOnce(const std::string& place, const std::string& message);
int LogErrorCount();                                      // counts all errors so far, repeated ones included

using LogListener = bool (*)(LogKind, const std::string&);   // true if the message need not be written to standard error
LogListener SetLogListener(LogListener listener);         // returns the one until now

// For other logs: they pass their writing to the main thread, as Log does itself.
bool OnMainThread();
void LogLater(std::function<void()> write);
void WriteLateLog();                                      // the frame loop calls it
