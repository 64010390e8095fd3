// Plays many runs at the same time, each in a process of its own.
#pragma once
#include <cstddef>
#include <functional>

// Calls `play` for each run, with its number. It returns false if the run failed. `ended` is told what went wrong: "failed", "crashed"
// or "couldn't be started"; nullptr: nothing. If there are several runs, only the output of those that went wrong is shown.
void PlayAll(size_t runs, const std::function<bool(size_t run)>& play, const std::function<void(size_t run, const char* problem)>& ended);
