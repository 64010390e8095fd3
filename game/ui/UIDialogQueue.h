// Dialogs that wait for their turn: the most urgent first, then in the order they came. One is on screen at a time.
#pragma once
#include "game/core/ScreenArgs.h"
#include <optional>
#include <vector>

class UIDialogQueue {
public:
    struct DialogRequest { std::string ScreenId; ScreenArgs Args; int Priority = 0; };

    bool IsShowing() const { return _isShowing; }
    int Count() const { return int(_queue.size()); }
    void Enqueue(const std::string& screenId, const ScreenArgs& args, int priority);
    std::optional<DialogRequest> TryDequeue();            // marks the queue as showing; nullopt while it is
    void NotifyDialogClosed() { _isShowing = false; }
    void Clear();
private:
    std::vector<DialogRequest> _queue;
    bool _isShowing = false;
};
