// Work for the main thread, given on any thread. It runs at the start of the next frame, in the order of the calls;
// one that fails is reported, and the next still runs.
#pragma once
#include <functional>

void RunOnMainThread(std::function<void()> work, float delay = 0);   // `delay` is in seconds of real time

void RunHandedOverWork();                                 // only the frame loop calls it
