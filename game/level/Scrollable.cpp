#include "game/level/Scrollable.h"
#include "engine/physics/body.h"
#include "game/level/ScrollService.h"

namespace {
constexpr float EasedShare = 0.85f, CloseEnough = 0.001f; // part of the way to its target per frame; units
constexpr size_t UsualScrollableCount = 256;
}

void Scrollable::Awake() {
    _body = GetComponent<Body>();
    _initialX = gameObject->Position().x;
}

void Scrollable::OnEnable() {
    _place = gameObject->Position();                      // a reused object may stand at another height
    _easedX = _place.x;
    auto* manager = ScrollableManager::Instance.get();
    if (!useBatchUpdate || updateInFixed || !manager) return;
    manager->Register(gameObject, _initialX, parallaxMultiplier);
    _registeredWithManager = true;
}

void Scrollable::OnDisable() {
    if (auto* manager = ScrollableManager::Instance.get(); manager && _registeredWithManager) manager->Unregister(gameObject);
    _registeredWithManager = false;
}

float Scrollable::TargetX() const { return _initialX - parallaxMultiplier * ScrolledDistance(); }

void Scrollable::Update() {
    if (updateInFixed || _registeredWithManager) return;
    float target = TargetX();
    _easedX = smoothInterpolation ? Lerp(_easedX, target, EasedShare) : target;
    if (std::abs(_easedX - target) < CloseEnough) _easedX = target;
    gameObject->SetPosition({_easedX, _place.y, _place.z});
}

void Scrollable::FixedUpdate() {
    if (!updateInFixed) return;
    if (_body) _body->MovePosition({TargetX(), _body->Position().y});
    else gameObject->SetPosition({TargetX(), gameObject->Position().y, gameObject->Position().z});
}

void Scrollable::SetInitialX(float newInitialX) {
    _initialX = newInitialX;
    if (auto* manager = ScrollableManager::Instance.get(); manager && _registeredWithManager) manager->UpdateInitialX(gameObject, newInitialX);
}

COMPONENT(Scrollable)
void Scrollable::Describe(Fields& f) { FIELDS(parallaxMultiplier, updateInFixed, useBatchUpdate, smoothInterpolation); SHOW(_initialX); }

// ---- batch update ----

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
