// Counts the heap allocations of the main thread, without those of the graphics driver, and can list where they are made.
#pragma once
#include <cstdint>

struct Allocations {
    static inline constinit thread_local int64_t count = 0;
    static void FindDriver();                             // call it once the driver is loaded
    static void Trace(bool on);                           // records the call stack of each allocation
    static void PrintPlaces(int most);                    // lists the places of traced allocations, the most frequent first
};
