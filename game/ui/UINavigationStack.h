// Open screens, the newest on top. The same screen may have several entries.
#pragma once
#include "game/ui/UIScreen.h"
#include <vector>

class UINavigationStack {
public:
    int Count() const { return int(_stack.size()); }
    bool IsEmpty() const { return _stack.empty(); }
    UIScreen* Peek() const { return IsEmpty() ? nullptr : _stack.back().get(); }
    UIScreen* Pop();                                      // nullptr when there is none, or it was destroyed
    void Push(UIScreen* screen);
    bool Contains(const UIScreen* screen) const;
    bool Remove(const UIScreen* screen);                  // removes the screen's lowest entry
    void Clear() { _stack.clear(); }
    std::vector<UIScreen*> GetScreensAbove(const UIScreen* target) const;   // the top first; all when the target isn't in it
    std::vector<UIScreen*> PopUntil(const UIScreen* target);                // returns the same screens, and removes them
    std::string Format() const;                           // "[LevelSelect(top), MainMenu]"
private:
    std::vector<Ref<UIScreen>> _stack;
};

// A plain stack of screens.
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
