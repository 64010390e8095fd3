// Catches what the engine logs while it lives. A test in which errors or warnings are expected needs one: others fail by them.
#pragma once
#include "engine/base/log.h"

struct LogCatcher {
    static inline std::string said;                       // a message per line
    LogCatcher() : _outer(SetLogListener([](LogKind, const std::string& message) { said += message + "\n"; return true; })) { said.clear(); }
    ~LogCatcher() { SetLogListener(_outer); }
    LogCatcher(const LogCatcher&) = delete;
private:
    const LogListener _outer;
};
