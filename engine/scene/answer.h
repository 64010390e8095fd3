// An answer from outside: the cloud, an advert, a sign-in. It may be given on any thread and arrives on the main thread at
// the start of a frame, so nobody sees it change in the middle of one. Copies are the same answer.
//
//     Answer<SignInStatus> status = games->SignIn();
//     co_await status.Within(7);                         // seconds of real time
//     if (status.Arrived()) ... *status
#pragma once
#include "engine/scene/routine.h"
#include <memory>
#include <optional>

// Hands what was given since the last frame to the main thread. Only the frame loop calls it.
void DeliverAnswers();

class AnswerState {
public:
    virtual ~AnswerState() = default;
    bool arrived = false;                                 // main thread only
protected:
    static bool Give(std::shared_ptr<AnswerState> state, void (*keep)(AnswerState&, void*), void* value);
    bool _given = false;                                  // the first answer counts
};

struct AnswerWait { std::shared_ptr<const AnswerState> state; float seconds; };

template <class T> class Answer {
public:
    Answer() : _state(std::make_shared<State>()) {}

    // True when it is the first; later ones are dropped.
    bool Give(T value) const {
        return State::Give(_state, [](AnswerState& s, void* v) { static_cast<State&>(s).value = std::move(*static_cast<T*>(v)); }, &value);
    }

    bool Arrived() const { return _state->arrived; }
    const T& operator*() const { return *_state->value; }             // only after it arrived
    const T* operator->() const { return &*_state->value; }
    AnswerWait Within(float seconds) const& { return {_state, seconds}; }
    AnswerWait Within(float seconds) && = delete;         // name the answer first, to see what arrived
private:
    struct State : AnswerState {
        std::optional<T> value;
        using AnswerState::Give;
    };
    std::shared_ptr<State> _state;
};
