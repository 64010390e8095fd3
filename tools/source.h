// Shared by the tools: reads their sources and reports errors in them.
#pragma once
#include "engine/base/describe.h"
#include <cstdio>

inline Data ReadSource(const std::string& path) {         // throws DataError
    auto text = ReadWholeFile(path);
    if (!text) throw DataError(path + " can't be read");
    return ParseData(*text, path);
}

struct SourceLoader : Loader {
    int faults = 0;
    Thing* Inner(const Data&, const Kind&) override { return nullptr; }
    Thing* Asset(const Data&, const Kind&) override { return nullptr; }
    void Complain(const Data& at, const std::string& what) override { Complain(at.Place() + ": " + what); }
    void Complain(const std::string& what) {
        faults++;
        std::fprintf(stderr, "%s\n", what.c_str());
    }
};
