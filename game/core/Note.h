// An info line that is only formatted if it will be logged:  Note(Tags::Player, "[Currency] Set {0} to {1}", id, value)
#pragma once
#include "engine/base/format.h"
#include "game/core/Logger.h"

struct TagHere {                                          // a tag, and where it was written
    TagHere(const char* tag, Logger::Here at = Logger::Here::current()) : tag(tag), at(at) {}
    const char* tag;
    Logger::Here at;
};

template <class... Args> void Note(TagHere here, std::string_view format, const Args&... args) {
    if (Logger::IsInfoEnabled()) Logger::LogInfo(Format(format, args...), here.tag, here.at);
}
