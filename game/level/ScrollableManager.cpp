#include "game/level/ScrollableManager.h"
#include "game/level/ScrollService.h"

namespace { constexpr size_t UsualScrollableCount = 256; }

void ScrollableManager::Awake() {
    if (Instance) return Destroy(gameObject);
    Instance = this;
    _scrollables.reserve(UsualScrollableCount);
    _indexOf.reserve(UsualScrollableCount);
}

void ScrollableManager::LateUpdate() {
    if (!ScrollService::Instance) return;
    float distance = ScrolledDistance();
    for (size_t i = _scrollables.size(); i-- > 0;) {
        auto& [object, initialX, parallax] = _scrollables[i];
        if (object) object->SetPosition({initialX - distance * parallax, object->Position().y, object->Position().z});
        else RemoveAt(i);
    }
}

void ScrollableManager::Register(GameObject* object, float initialX, float parallaxMultiplier) {
    if (object && _indexOf.emplace(object->Id(), _scrollables.size()).second) _scrollables.push_back({object, initialX, parallaxMultiplier});
}

void ScrollableManager::Unregister(GameObject* object) {
    if (auto found = _indexOf.find(object->Id()); found != _indexOf.end()) RemoveAt(found->second);
}

void ScrollableManager::RemoveAt(size_t index) {
    _indexOf.erase(_scrollables[index].object.Id());
    if (index + 1 < _scrollables.size()) {
        _scrollables[index] = _scrollables.back();
        _indexOf[_scrollables[index].object.Id()] = index;
    }
    _scrollables.pop_back();
}

void ScrollableManager::UpdateInitialX(GameObject* object, float newInitialX) {
    if (auto found = _indexOf.find(object->Id()); found != _indexOf.end()) _scrollables[found->second].initialX = newInitialX;
}

void ScrollableManager::Clear() {
    _scrollables.clear();
    _indexOf.clear();
}

COMPONENT(ScrollableManager)
