// Catches what the engine logs while it lives: messages with the given words, or all. An error that nobody catches fails the test.
// There is one catcher at a time.
#pragma once
#include "engine/base/log.h"
#include <string_view>

struct LogCatcher {
    static inline std::string said;                       // a message per line
    explicit LogCatcher(std::string_view words = "") {
        said.clear();
        _words = words;
        _others = SetLogListener([](LogKind kind, const std::string& message) {
            if (message.find(_words) == message.npos) return _others && _others(kind, message);
            said += message + "\n";
            return true;
        });
    }
    ~LogCatcher() { SetLogListener(_others); }
    LogCatcher(const LogCatcher&) = delete;
private:
    static inline std::string_view _words;
    static inline LogListener _others = nullptr;          // hears what isn't caught
};
