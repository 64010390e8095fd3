// An info line that is only put together when somebody reads it:  Note(Tags::Player, "[Currency] Set {0} to {1}", id, value)
#pragma once
#include "engine/base/format.h"
#include "game/core/Logger.h"

template <class... Args> void Note(const char* tag, std::string_view format, const Args&... args) {
    if (Logger::IsInfoEnabled()) Logger::LogInfo(Format(format, args...), tag);
}
