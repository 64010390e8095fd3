#include "game/ui/CarouselLayoutGroup.h"
#include "engine/base/time.h"
#include "engine/ui/controls.h"
#include "game/ui/ICarouselChild.h"

namespace {
constexpr float DepthStep = 0.001f, LeftBehind = 0.0001f; // z per item, and an offset between the sides: no two are equal
}

COMPONENT(CarouselLayoutGroup)
void CarouselLayoutGroup::Describe(Fields& f) {
    FIELDS(itemSpacing, sideScale, sideAlpha, yOffset, sideYOffset, centerZ, sideZ, selectedIndex, lerpSpeed, clampToChildren, affectAlpha);
}

void CarouselLayoutGroup::OnEnable() {
    CollectChildren();
    _smoothIndex = float(SelectedIndex());
    Layout();
}

int CarouselLayoutGroup::Count() {
    if (_childrenChanged) CollectChildren();
    return int(_children.size());
}

void CarouselLayoutGroup::CollectChildren() {
    _childrenChanged = false;
    _children.clear();
    for (GameObject* child : gameObject->Children()) if (child->ActiveInHierarchy()) _children.push_back(child);
    if (clampToChildren) selectedIndex = Clamped(selectedIndex);
}

void CarouselLayoutGroup::SetSelectedImmediate(int index) {
    Select(index);
    _smoothIndex = float(selectedIndex);
    Layout();
}

void CarouselLayoutGroup::Update() {
    _smoothIndex = Lerp(_smoothIndex, float(SelectedIndex()), Clamp01(Time::unscaledDeltaTime * std::max(lerpSpeed, 1.f)));
    Layout();
}

void CarouselLayoutGroup::Layout() {
    for (int i = 0; i < Count(); i++) {
        GameObject* child = _children[size_t(i)].get();
        if (!child) continue;
        const float way = float(i) - _smoothIndex, away = std::abs(way), side = std::min(away, 1.f), nearness = 1 - side;
        const float depth = Lerp(centerZ, sideZ, side) + away * DepthStep + (way >= 0 ? -LeftBehind : LeftBehind);
        const float scale = Lerp(sideScale, 1.f, nearness);
        child->SetLocalPosition({way * itemSpacing, Lerp(yOffset, sideYOffset, side), depth});
        child->SetLocalScale({scale, scale, 1});
        if (auto graphic = child->GetComponent<Graphic>(); affectAlpha && graphic) graphic->color.a = Lerp(sideAlpha, 1.f, nearness);
        if (auto item = child->GetComponent<ICarouselChild>()) item->OnCarouselUpdate(nearness);
    }
}

COMPONENT(CarouselNavButton)
void CarouselNavButton::Describe(Fields& f) { FIELDS(direction, target); }

void CarouselNavButton::Awake() { if (auto button = GetComponent<Button>()) button->onClick.Add(this, &CarouselNavButton::Turn); }

void CarouselNavButton::Turn() {
    if (target) direction == Direction::Next ? target->Next() : target->Prev();
}
