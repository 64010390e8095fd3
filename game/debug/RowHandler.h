// What a control of a row does, kept as long as the row:  KeepHandler(row, button->onClick, [] { ... });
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
