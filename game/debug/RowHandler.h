// Keeps the handler of a row's control as long as the row exists:  KeepHandler(row, button->onClick, [] { ... });
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"

class RowHandler final : public Component {
public:
    EventToken token;
};

template <class... Args> void KeepHandler(GameObject* row, Event<Args...>& event, std::function<void(Args...)> handler) {
    row->AddComponent<RowHandler>()->token = event.Listen(std::move(handler));
}
