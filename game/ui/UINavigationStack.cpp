#include "game/ui/UINavigationStack.h"
#include <algorithm>

UIScreen* UINavigationStack::Pop() {
    UIScreen* top = Peek();
    if (!_stack.empty()) _stack.pop_back();
    return top;
}

void UINavigationStack::Push(UIScreen* screen) { if (screen && screen->Alive()) _stack.push_back(screen); }

bool UINavigationStack::Contains(const UIScreen* screen) const { return screen && std::find(_stack.begin(), _stack.end(), screen) != _stack.end(); }

bool UINavigationStack::Remove(const UIScreen* screen) {
    auto found = screen ? std::find(_stack.begin(), _stack.end(), screen) : _stack.end();
    if (found == _stack.end()) return false;
    _stack.erase(found);
    return true;
}

std::vector<UIScreen*> UINavigationStack::GetScreensAbove(const UIScreen* target) const {
    std::vector<UIScreen*> above;
    for (size_t i = _stack.size(); i-- > 0 && !(_stack[i] == target);) above.push_back(_stack[i].get());
    return above;
}

std::vector<UIScreen*> UINavigationStack::PopUntil(const UIScreen* target) {
    auto popped = GetScreensAbove(target);
    _stack.resize(_stack.size() - popped.size());
    return popped;
}

std::string UINavigationStack::Format() const {
    std::string out;
    for (size_t i = _stack.size(); i-- > 0;) {
        out += !_stack[i] || _stack[i]->Id.empty() ? "<null>" : _stack[i]->Id;
        out += i + 1 == _stack.size() ? "(top)" : "";
        if (i) out += ", ";
    }
    return "[" + out + "]";
}
