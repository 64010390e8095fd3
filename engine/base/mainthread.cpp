#include "engine/base/mainthread.h"
#include "engine/base/guard.h"
#include "engine/base/time.h"
#include <algorithm>
#include <iterator>
#include <mutex>
#include <utility>
#include <vector>

namespace {
struct Work { std::function<void()> run; double time; };  // `time` is first the delay, then the moment at which the work is due
std::mutex handOver;
std::vector<Work>& HandedOver() { static auto* work = new std::vector<Work>; return *work; }   // the list outlives every thread
std::vector<Work> delayed;
}

void RunOnMainThread(std::function<void()> work, float delay) {
    std::lock_guard lock(handOver);
    HandedOver().push_back({std::move(work), delay});
}

void RunHandedOverWork() {
    std::vector<Work> due;
    auto keep = std::stable_partition(delayed.begin(), delayed.end(), [](const Work& w) { return w.time > Time::realtime; });
    due.assign(std::make_move_iterator(keep), std::make_move_iterator(delayed.end()));
    delayed.erase(keep, delayed.end());
    {
        std::lock_guard lock(handOver);
        for (Work& w : HandedOver()) {
            if (w.time > 0) delayed.push_back({std::move(w.run), Time::realtime + w.time}); else due.push_back(std::move(w));
        }
        HandedOver().clear();
    }
    for (Work& w : due) Guard("RunOnMainThread", w.run);
}
