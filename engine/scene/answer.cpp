#include "engine/scene/answer.h"
#include "engine/base/time.h"

Routine::promise_type::Pause Routine::promise_type::await_transform(AnswerWait answer) {
    auto arrived = [](void* state) { return static_cast<const AnswerState*>(state)->arrived; };
    auto* state = const_cast<AnswerState*>(answer.state.get());
    wait = {Wait::Condition, Time::realtime + answer.seconds, arrived, state, std::move(answer.state)};
    return Pause(this);
}
