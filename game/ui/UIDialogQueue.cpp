#include "game/ui/UIDialogQueue.h"
#include <algorithm>

void UIDialogQueue::Enqueue(const std::string& screenId, const ScreenArgs& args, int priority) {
    auto before = std::find_if(_queue.begin(), _queue.end(), [&](auto& r) { return r.Priority < priority; });
    _queue.insert(before, {screenId, args, priority});
}

std::optional<UIDialogQueue::DialogRequest> UIDialogQueue::TryDequeue() {
    if (_queue.empty() || _isShowing) return {};
    DialogRequest first = std::move(_queue.front());
    _queue.erase(_queue.begin());
    _isShowing = true;
    return first;
}

void UIDialogQueue::Clear() {
    _queue.clear();
    _isShowing = false;
}
