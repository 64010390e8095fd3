#include "tests/playtest/allocations.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <execinfo.h>
#include <link.h>
#include <string>
#include <unistd.h>

namespace {
constexpr int Depth = 24, MaxPlaces = 4096;
struct Place { void* calls[Depth]; int depth, times; };
Place places[MaxPlaces];                                  // of fixed size, as this code must not allocate
int placeCount = 0;
constinit thread_local bool tracing = false;

void Remember() {
    tracing = false;                                      // the code below may allocate itself
    Place p{};
    p.depth = backtrace(p.calls, Depth);
    Place* end = places + placeCount;
    Place* known = std::find_if(places, end, [&](const Place& o) { return std::equal(p.calls, p.calls + Depth, o.calls); });
    if (known == end && placeCount < MaxPlaces) { *known = p; placeCount++; }
    if (known < places + placeCount) known->times++;
    tracing = true;
}

struct Range { uintptr_t from, to; };
Range driver[16];                                         // the address ranges of the graphics libraries
int driverParts = 0;

[[maybe_unused]] void Counted(void* caller) {               // nothing is counted with the sanitizers
    auto at = uintptr_t(caller);
    for (int i = 0; i < driverParts; i++) if (at >= driver[i].from && at < driver[i].to) return;
    Allocations::count++;
    if (tracing) Remember();
}
}

void Allocations::FindDriver() {
    dl_iterate_phdr([](dl_phdr_info* library, size_t, void*) {
        for (const char* part : {"GL", "gallium", "_dri.so", "LLVM"}) {
            if (!std::strstr(library->dlpi_name, part) || driverParts == int(std::size(driver))) continue;
            Range whole{library->dlpi_addr, 0};
            for (int i = 0; i < library->dlpi_phnum; i++)
                whole.to = std::max(whole.to, uintptr_t(library->dlpi_addr + library->dlpi_phdr[i].p_vaddr + library->dlpi_phdr[i].p_memsz));
            driver[driverParts++] = whole;
            break;
        }
        return 0;
    }, nullptr);
}

void Allocations::Trace(bool on) {
    void* warmUp[1];
    backtrace(warmUp, 1);                                 // the first call loads a library
    tracing = on;
}

void Allocations::PrintPlaces(int most) {
    Dl_info own, info;
    dladdr(places, &own);
    std::sort(places, places + placeCount, [](auto& a, auto& b) { return a.times > b.times; });
    for (int i = 0; i < std::min(most, placeCount); i++) {
        std::string ask = "addr2line -fCe /proc/" + std::to_string(getpid()) + "/exe";
        for (int j = 3; j < places[i].depth; j++) {       // the first three are functions of this file
            char at[32];
            if (!dladdr(places[i].calls[j], &info) || info.dli_fbase != own.dli_fbase) continue;
            std::snprintf(at, sizeof at, " %#zx", size_t(places[i].calls[j]) - size_t(info.dli_fbase) - 1);
            ask += at;
        }
        std::printf("%d allocations from\n", places[i].times);
        std::fflush(stdout);
        if (std::system((ask + " | cut -c1-150 | sed 's/^/    /' | grep -v '?' | head -n 12").c_str()) != 0) return;
    }
}

#ifndef __SANITIZE_ADDRESS__                              // the sanitizer replaces these functions itself
extern "C" {
void* __libc_malloc(size_t);
void* __libc_calloc(size_t, size_t);
void* __libc_realloc(void*, size_t);
void* malloc(size_t size) noexcept { Counted(__builtin_return_address(0)); return __libc_malloc(size); }
void* calloc(size_t count, size_t size) noexcept { Counted(__builtin_return_address(0)); return __libc_calloc(count, size); }
void* realloc(void* old, size_t size) noexcept { Counted(__builtin_return_address(0)); return __libc_realloc(old, size); }
}
#endif
