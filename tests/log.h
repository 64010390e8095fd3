// Catches what the engine says while it lives.
#pragma once
#include "engine/base/log.h"

struct LogCatcher {
    static inline std::string said;                       // a message per line
    LogCatcher() {
        said.clear();
        SetLogListener([](LogKind, const std::string& message) { said += message + "\n"; });
    }
    ~LogCatcher() { SetLogListener(nullptr); }
};
