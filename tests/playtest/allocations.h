// Counts what the main thread takes from the heap, and can name the places that do. The graphics driver's own doesn't count.
#pragma once
#include <cstdint>

struct Allocations {
    static inline constinit thread_local int64_t count = 0;
    static void FindDriver();                             // once it is loaded
    static void Trace(bool on);                           // remembers from where each one is made
    static void PrintPlaces(int most);                    // the most frequent ones that were traced
};
