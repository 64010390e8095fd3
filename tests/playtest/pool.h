// Plays many runs at the same time, each in a process of its own.
#pragma once
#include <cstddef>
#include <functional>
#include <span>

// Calls `play` for each run, with its number. It returns false if the run failed. `ended` is told what went wrong: "failed", "crashed"
// or "couldn't be started"; nullptr: nothing. If there are several runs, only the output of those that went wrong is shown.
void PlayAll(size_t runs, const std::function<bool(size_t run)>& play, const std::function<void(size_t run, const char* problem)>& ended);

void* SharedMemory(size_t bytes);                         // zeroed; it stays until the program ends

// Where the runs leave their results: these must not hold pointers to what a run has made.
template <class T> std::span<T> SharedResults(size_t runs) { return {static_cast<T*>(SharedMemory(runs * sizeof(T))), runs}; }
