// The result of an asynchronous request, such as to the cloud, for an ad or a sign-in. It may be given on any thread and
// arrives on the main thread at the start of a frame, so it never changes during one. Copies share the result.
//
//     Answer<SignInStatus> status = games->SignIn();
//     co_await status.Within(7);                         // seconds of real time
//     if (status.Arrived()) ... *status
//
//     status.GiveAfter(7, SignInStatus::TimedOut);       // or without a routine
//     status.Then(this, &Profile::OnSignedIn);
#pragma once
#include "engine/base/guard.h"
#include "engine/base/mainthread.h"
#include "engine/scene/routine.h"
#include <atomic>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

struct AnswerState {
    bool arrived = false;                                 // only the main thread uses this
    std::atomic<bool> given = false;                      // any thread may set this. Only the first answer counts
};
struct AnswerWait { std::shared_ptr<const AnswerState> state; float seconds; };

template <class T> class Answer {
public:
    Answer() : _state(std::make_shared<State>()) {}

    // True when it is the first; later ones are dropped.
    bool Give(T value) const {
        if (_state->given.exchange(true)) return false;
        _state->value = std::move(value);
        RunOnMainThread([state = _state] { state->Arrive(); });
        return true;
    }
    bool IsKept() const { return _state.use_count() > 1; }   // false: this is the only copy. For any thread
    // Gives this answer if no other has come within so many seconds of real time.
    void GiveAfter(float seconds, T value) const {
        RunOnMainThread([answer = *this, value = std::move(value)] { answer.Give(value); }, seconds);
    }

    bool Arrived() const { return _state->arrived; }
    const T& operator*() const { return *_state->value; }             // only after it arrived
    const T* operator->() const { return &*_state->value; }
    AnswerWait Within(float seconds) const& { return {_state, seconds}; }
    AnswerWait Within(float seconds) && = delete;         // the answer needs a name, so that one can see afterwards what arrived

    // Calls once with the result: immediately if it has arrived already, and never if the owner is destroyed before.
    // `call` is a method of the owner or a lambda.
    template <class Owner, class Call> void Then(Owner* owner, Call call) const {
        std::function<void(const T&)> bound;
        if constexpr (std::is_member_function_pointer_v<Call>) bound = std::bind_front(call, owner); else bound = std::move(call);
        if (Arrived()) bound(**this); else _state->calls.push_back({owner, std::move(bound)});
    }
private:
    struct Callback { Ref<const Thing> owner; std::function<void(const T&)> call; };
    struct State : AnswerState {
        std::optional<T> value;
        std::vector<Callback> calls;                      // only the main thread uses these
        void Arrive() {
            arrived = true;
            for (Callback& c : std::exchange(calls, {})) if (c.owner) Guard("Answer", [&] { c.call(*value); });
        }
    };
    std::shared_ptr<State> _state;
};

// A request to end something early, made and tested on any thread. Copies share it. Cancelling also cancels those linked to
// it, but not the other way round.
class Cancellation {
public:
    Cancellation() : _state(std::make_shared<State>()) {}
    Cancellation Linked() const { Cancellation child; child._state->outer = _state; return child; }
    void Cancel() const { _state->cancelled = true; }
    bool Cancelled() const {
        for (const State* s = _state.get(); s; s = s->outer.get()) if (s->cancelled) return true;
        return false;
    }
private:
    struct State { std::atomic<bool> cancelled = false; std::shared_ptr<const State> outer; };
    std::shared_ptr<State> _state;
};
