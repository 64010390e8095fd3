#include "game/core/EventBus.h"
#include "engine/base/format.h"
#include "game/core/Logger.h"

EventBus& EventBus::Instance() {
    static auto* bus = new EventBus;                      // outlives every subscriber
    return *bus;
}

void EventBus::Clear() {
    {
        std::lock_guard lock(_lock);
        for (Channel* c = first; c; c = c->next) c->Clear();
    }
    Logger::LogInfo("[EventBus] Cleared all subscribers.", Tags::Debug);
}

void EventBus::Said(const char* what, const std::string& type) {
    if (Logger::IsInfoEnabled()) Logger::LogInfo("[EventBus] " + (what + type), Tags::Debug);
}

void EventBus::Failed(const std::string& type, const char* why) {
    Logger::LogError(Format("[EventBus] Handler exception ({0}): {1}", type, why), Tags::Debug);
}

void EventBus::Keep(std::future<void> task) {             // a future that is dropped would wait for its task
    std::lock_guard lock(_lock);
    std::erase_if(_tasks, [](auto& t) { return t.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    _tasks.push_back(std::move(task));
}
