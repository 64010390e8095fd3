#include "engine/ui/rect.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"

namespace {
constexpr float StandardSize = 100;

float& Axis(Vec2& v, int axis) { return axis ? v.y : v.x; }

std::vector<Ref<const RectTransform>> resized;            // OnSizeChanged is raised for these after placing
int placing = 0;
}

RectTransform* RectTransform::Of(const GameObject* object) {
    static const ComponentType& type = ComponentTypeOf<RectTransform>();
    if (!object) return nullptr;
    for (Component* c : object->Components()) if (&c->Type() == &type) return static_cast<RectTransform*>(c);
    return nullptr;
}
RectTransform* RectTransform::Need(GameObject* object) {
    RectTransform* r = Of(object);
    return r ? r : object->AddComponent<RectTransform>();
}

// ---- the words of templates ----

COMPONENT(RectTransform)
void RectTransform::Describe(Fields& f) {
    f.Word("at", "a point of the parent and a distance from it: [top-left 20 -20], or the point alone", [](void* r, const Data& d) {
        return static_cast<RectTransform*>(r)->ReadAt(d);
    });
    f.Word("fill", "nothing, or the margins [left top right bottom]; - leaves a side free", [](void* r, const Data& d) {
        return static_cast<RectTransform*>(r)->ReadFill(d);
    });
    f.Word("size", "two numbers: [width height]", [](void* r, const Data& d) {
        Vec2 size;
        if (!KindOf(Is<Vec2>())->parse(&size, d)) return false;
        auto& rect = *static_cast<RectTransform*>(r);
        for (int a : {0, 1}) if (Axis(rect._anchorMin, a) == Axis(rect._anchorMax, a)) Axis(rect._sizeDelta, a) = Axis(size, a);
        return true;
    });
    f.Word("pivot", "two numbers from 0 to 1, or a point: [0.5 0], top-left", [](void* r, const Data& d) {
        Align point;
        Vec2 pivot;
        if (KindOf(Is<Align>())->parse(&point, d)) pivot = PointOf(point);
        else if (!KindOf(Is<Vec2>())->parse(&pivot, d)) return false;
        auto& rect = *static_cast<RectTransform*>(r);
        Vec2 place = rect.AnchoredPosition(), moved = (pivot - rect._pivot) * rect._sizeDelta;
        for (int a : {0, 1}) if (Axis(rect._anchorMin, a) != Axis(rect._anchorMax, a)) Axis(place, a) += Axis(moved, a);   // stretched: stays in place
        rect._pivot = pivot;
        rect.SetAnchoredPosition(place);
        return true;
    });
    f.Add(false, "anchorMin, anchorMax, sizeDelta, pivotPoint", _anchorMin, _anchorMax, _sizeDelta, _pivot);
}

void RectTransform::Hold(int axis, float anchorMin, float anchorMax, float pivot, float position, float delta) {
    bool stretched = Axis(_anchorMin, axis) != Axis(_anchorMax, axis);
    if (anchorMin != anchorMax) Axis(_sizeDelta, axis) = delta;
    else if (stretched) Axis(_sizeDelta, axis) = StandardSize;   // while stretched, `sizeDelta` was a margin, not a size
    Axis(_anchorMin, axis) = anchorMin;
    Axis(_anchorMax, axis) = anchorMax;
    Axis(_pivot, axis) = pivot;
    Vec2 place = AnchoredPosition();
    Axis(place, axis) = position;
    SetAnchoredPosition(place);
}

bool RectTransform::ReadAt(const Data& d) {
    Align point;
    Vec2 place;
    if (d.kind == Data::List) {
        if (d.items.size() != 3 || !KindOf(Is<Align>())->parse(&point, d.items[0].second)) return false;
        Data numbers = d;
        numbers.items.erase(numbers.items.begin());
        if (!KindOf(Is<Vec2>())->parse(&place, numbers)) return false;
    } else if (!KindOf(Is<Align>())->parse(&point, d)) return false;
    Vec2 p = PointOf(point);
    for (int a : {0, 1}) Hold(a, Axis(p, a), Axis(p, a), Axis(p, a), Axis(place, a), 0);
    return true;
}

bool RectTransform::ReadFill(const Data& d) {
    Data margins = d;
    bool free[4] = {};                                    // left, top, right, bottom
    for (size_t i = 0; i < margins.items.size() && i < 4; i++) {
        std::string& margin = margins.items[i].second.text;
        free[i] = margin == "-";
        if (free[i]) margin = "0";
    }
    Edges e;
    if ((d.kind != Data::Word || d.text != "yes") && !KindOf(Is<Edges>())->parse(&e, margins)) return false;
    auto hold = [&](int axis, bool lowFree, float low, bool highFree, float high) {
        if (!lowFree && !highFree) Hold(axis, 0, 1, Axis(_pivot, axis), low - (low + high) * Axis(_pivot, axis), -(low + high));
        else if (lowFree && highFree) Hold(axis, 0.5f, 0.5f, 0.5f, 0, 0);
        else if (highFree) Hold(axis, 0, 0, 0, low, 0);
        else Hold(axis, 1, 1, 1, -high, 0);
    };
    hold(0, free[0], e.left, free[2], e.right);
    hold(1, free[3], e.bottom, free[1], e.top);
    return true;
}

// ---- placing ----

RectTransform::Placing::Placing() { placing++; }
RectTransform::Placing::~Placing() {
    if (--placing) return;
    for (size_t i = 0; i < resized.size(); i++) {         // a handler that places more also handles the rest, and clears the list
        Ref<const RectTransform> rect = std::exchange(resized[i], nullptr);
        if (!rect) continue;
        rect->_resized = false;
        rect->OnSizeChanged();
    }
    resized.clear();
}

void RectTransform::Place() const {
    Placing quiet;
    Vec2 area, low;
    const GameObject* parent = gameObject->Parent();
    if (const RectTransform* above = parent ? Of(parent) : nullptr) {
        area = above->Size();
        low = -(area * above->_pivot);
    }
    Vec2 between = (_anchorMax - _anchorMin) * area, size = between + _sizeDelta;
    gameObject->SetOrigin(low + area * _anchorMin + between * _pivot);
    bool same = _placed && size == _size;
    _size = size;
    _placed = true;
    if (same) return;
    PlaceChildren();
    if (_resized || OnSizeChanged.Empty()) return;
    _resized = true;
    resized.push_back(this);
}

void RectTransform::PlaceChildren() const {
    Placing quiet;
    for (GameObject* child : gameObject->Children()) if (RectTransform* r = Of(child)) r->Place();
}

void RectTransform::Awake() { Place(); }
void RectTransform::OnParentChanged() { Place(); }

Vec2 RectTransform::Size() const {
    if (!_placed) Place();
    return _size;
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    if (_anchorMin == min && _anchorMax == max) return;
    _anchorMin = min;
    _anchorMax = max;
    Place();
}
void RectTransform::SetPivot(Vec2 pivot) {
    if (_pivot == pivot) return;
    _pivot = pivot;
    Place();
    PlaceChildren();                                      // their positions depend on it
}
void RectTransform::SetSizeDelta(Vec2 delta) {
    if (_sizeDelta == delta) return;
    _sizeDelta = delta;
    Place();
}
void RectTransform::SetSize(Vec2 size) { SetSizeDelta(size - (Size() - _sizeDelta)); }
void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min) * _pivot);
}
void RectTransform::Fill(Edges m) {
    SetAnchors({0, 0}, {1, 1});
    SetOffsets({m.left, m.bottom}, {-m.right, -m.top});
}

// ---- where it is ----

Rect RectTransform::LocalRect() const {
    Vec2 size = Size(), low = -(size * _pivot);
    return {low.x, low.y, size.x, size.y};
}
Vec3 RectTransform::WorldPoint(Vec2 point) const { return gameObject->ToWorld((point - _pivot) * Size()); }

Canvas* RectTransform::GetCanvas() const {
    for (const GameObject* o = gameObject; o; o = o->Parent()) if (RectTransform* r = Of(o)) if (r->_canvas) return r->_canvas;
    return nullptr;
}

bool RectTransform::ScreenToLocal(Vec2 screen, Vec2& local) const {
    Canvas* canvas = GetCanvas();
    ViewRay ray = canvas ? canvas->RayThrough(screen) : ViewRay{{screen, -1}, {0, 0, 1}};
    Affine back = gameObject->World().Inverse();
    Vec3 from = back.Point(ray.from), along = back.Direction(ray.along);
    if (std::abs(along.z) < 1e-9f) return false;
    float way = -from.z / along.z;
    if (way < 0) return false;                            // behind the eye
    local = (from + along * way).xy();
    return true;
}

static Vec2 SeenOn(const Canvas* canvas, Vec3 world) { return canvas ? canvas->WorldToScreen(world) : world.xy(); }
Vec2 RectTransform::LocalToScreen(Vec2 local) const { return SeenOn(GetCanvas(), gameObject->ToWorld(local)); }
Vec2 RectTransform::ScreenPoint(Vec2 point) const { return LocalToScreen((point - _pivot) * Size()); }

Rect RectTransform::ScreenArea(const Rect& r) const {
    const Canvas* canvas = GetCanvas();
    Bounds seen;
    for (Vec2 corner : {Vec2{r.x, r.y}, {r.Right(), r.y}, {r.Right(), r.Top()}, {r.x, r.Top()}}) seen.Add(SeenOn(canvas, gameObject->ToWorld(corner)));
    return {seen.min.x, seen.min.y, seen.max.x - seen.min.x, seen.max.y - seen.min.y};
}

bool RectTransform::ContainsScreenPoint(Vec2 screen) const {
    Vec2 local;
    return ScreenToLocal(screen, local) && LocalRect().Contains(local);
}

Vec2 WorldToLocal(Vec3 world, const RectTransform& rect) {
    ::Camera* eye = ::Camera::Main();
    Vec2 local;
    rect.ScreenToLocal(eye ? eye->SeenAt(world).xy() : world.xy(), local);
    return local;
}
