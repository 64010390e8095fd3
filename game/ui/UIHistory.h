// A plain stack of screens.
#pragma once
#include "game/ui/UINavigationStack.h"

class UIHistory {
public:
    void Push(UIScreen* screen) { _screenStack.Push(screen); }
    UIScreen* Pop() { return _screenStack.Pop(); }
    UIScreen* Peek() const { return _screenStack.Peek(); }
    void Clear() { _screenStack.Clear(); }
    bool HasPrevious() const { return _screenStack.Count() > 1; }
private:
    UINavigationStack _screenStack;
};
