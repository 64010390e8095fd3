#include "engine/scene/routine.h"
#include "engine/base/guard.h"
#include "engine/base/time.h"
#include "engine/scene/component.h"
#include <vector>

// A running routine. Only FreeEnded frees it, never a call inside its own step.
struct RoutineState : Thing {
    Ref<Component> owner;
    const char* place = "";
    Routine routine;
    bool stopped = false;
};

static std::vector<RoutineState*>& Running() { static auto* all = new std::vector<RoutineState*>; return *all; }

void Routine::promise_type::Pause::await_resume() const {
    auto fault = std::exchange(promise->fault, nullptr);
    if (auto inner = std::exchange(promise->inner, nullptr)) {
        fault = inner.promise().fault;
        inner.destroy();
    }
    if (fault) std::rethrow_exception(fault);
}

Routine::promise_type::Pause Routine::promise_type::await_transform(Seconds s) {
    wait = {Wait::Game, Time::time + s.time};
    return Pause(this);
}
Routine::promise_type::Pause Routine::promise_type::await_transform(RealSeconds s) {
    wait = {Wait::Real, Time::unscaledTime + s.time};
    return Pause(this);
}
Routine::promise_type::Pause Routine::promise_type::await_transform(Routine&& routine) {
    inner = std::exchange(routine._frame, nullptr);
    wait = {Wait::Inner};
    return Pause(this);
}

static bool Due(Routine::promise_type& promise, bool fixed) {
    using W = Routine::Wait;
    const W& wait = promise.wait;
    if ((wait.kind == W::Fixed) != fixed) return false;
    switch (wait.kind) {
        case W::Game: return Time::time >= wait.until;
        case W::Real: return Time::unscaledTime >= wait.until;
        case W::Condition:
            try { return wait.test(wait.context) || !(Time::realtime < wait.until); }
            catch (...) { promise.fault = std::current_exception(); return true; }   // the routine may catch it
        default: return true;
    }
}

// Runs a routine as far as it goes now; true when it has ended. An inner routine takes its first step at once, and the
// outer one goes on in the very step in which the inner one ends.
bool Routines::Step(RoutineState& state, Routine::Frame routine, bool due, bool fixed) {
    auto& promise = routine.promise();
    if (promise.Orphaned()) return true;
    for (;;) {
        bool waitsForInner = promise.wait.kind == Routine::Wait::Inner;
        if (!due) due = waitsForInner ? Step(state, promise.inner, false, fixed) : Due(promise, fixed);
        if (!due) return false;
        routine.resume();
        if (routine.done()) return true;
        if (promise.wait.kind != Routine::Wait::Inner || state.stopped) return false;
        due = !promise.inner || Step(state, promise.inner, true, fixed);
        if (!due) return false;
    }
}

void Routines::Run(RoutineState& state, bool due, bool fixed) {
    bool ended = true;                                    // a routine that fails has ended too
    Guard(state.place, [&] {
        ended = Step(state, state.routine._frame, due, fixed);
        if (auto fault = state.routine._frame.promise().fault) std::rethrow_exception(fault);
    });
    state.stopped |= ended;
}

RoutineHandle Routines::Start(Component* owner, Routine routine) {
    RoutineHandle handle;
    if (!routine._frame) return handle;
    auto* state = new RoutineState;
    state->owner = owner;
    state->place = owner->Type().name.c_str();
    state->routine = std::move(routine);
    handle._state = state;
    Running().push_back(state);
    Run(*state, true, false);
    return handle;
}

RoutineHandle::operator bool() const { return _state && !_state.get()->stopped; }

void Routines::Stop(RoutineHandle& handle) {
    if (handle._state) handle._state->stopped = true;
    handle._state = nullptr;
}

void Routines::StopAll(const Component* owner) {
    for (RoutineState* s : Running()) if (s && s->owner.Id() == owner->Id()) s->stopped = true;
}

void Routines::Resume(bool fixed) {
    auto& all = Running();
    for (size_t i = 0, n = all.size(); i < n; i++) {      // those started meanwhile have had their first step
        RoutineState& s = *all[i];
        if (!s.stopped && s.owner) Run(s, false, fixed);
    }
    FreeEnded();
}

// Frees the inner routines whose objects were destroyed: their locals must be destroyed before the objects' memory is freed.
static void FreeOrphans(Routine::Frame routine) {
    auto& promise = routine.promise();
    if (!promise.inner) return;
    if (!promise.inner.promise().Orphaned()) return FreeOrphans(promise.inner);
    std::exchange(promise.inner, nullptr).destroy();
    promise.wait = {Routine::Wait::Frame};
}

void Routines::FreeEnded() {
    auto& all = Running();
    for (size_t i = 0; i < all.size(); i++) {             // destructors of locals may stop or start others
        RoutineState* s = all[i];
        if (s->stopped || !s->owner || s->routine._frame.promise().Orphaned()) delete std::exchange(all[i], nullptr);
        else FreeOrphans(s->routine._frame);
    }
    std::erase(all, nullptr);
}

void Routines::ResumeFrame() { Resume(false); }
void Routines::ResumeFixed() { Resume(true); }
int Routines::Count() { return int(Running().size()); }
