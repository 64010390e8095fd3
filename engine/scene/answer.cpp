#include "engine/scene/answer.h"
#include "engine/base/time.h"
#include <mutex>
#include <utility>
#include <vector>

static std::mutex answerLock;
static std::vector<std::shared_ptr<AnswerState>>& GivenAnswers() { static auto* given = new std::vector<std::shared_ptr<AnswerState>>; return *given; }

bool AnswerState::Give(std::shared_ptr<AnswerState> state, void (*keep)(AnswerState&, void*), void* value) {
    std::lock_guard lock(answerLock);
    if (std::exchange(state->_given, true)) return false;
    keep(*state, value);
    GivenAnswers().push_back(std::move(state));
    return true;
}

void DeliverAnswers() {
    std::lock_guard lock(answerLock);
    for (auto& state : GivenAnswers()) state->arrived = true;
    GivenAnswers().clear();
}

Routine::promise_type::Pause Routine::promise_type::await_transform(AnswerWait answer) {
    auto arrived = [](void* state) { return static_cast<const AnswerState*>(state)->arrived; };
    auto* state = const_cast<AnswerState*>(answer.state.get());
    wait = {Wait::Condition, Time::realtime + answer.seconds, arrived, state, std::move(answer.state)};
    return Pause(this);
}
