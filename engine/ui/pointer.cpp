#include "engine/ui/pointer.h"
#include "engine/base/guard.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"
#include <algorithm>

// ---- what lies under a point ----

namespace {
class HitWalk final : public CanvasWalk {
public:
    HitWalk(Vec2 screen, std::vector<Graphic*>& hits) : _screen(screen), _hits(hits) {}
private:
    void Visit(const RectTransform& rect, Graphic& graphic, const State& state) override {
        Vec2 local;
        if (!graphic.raycastTarget || !state.blocksRaycasts || (state.clip && !state.clip->Contains(_screen))) return;
        if (rect.ScreenToLocal(_screen, local) && graphic.Hit(local)) _hits.push_back(&graphic);
    }
    Vec2 _screen;
    std::vector<Graphic*>& _hits;
};
}

static void Collect(Vec2 screen, std::vector<Graphic*>& hits) {   // the topmost comes last
    hits.clear();
    // Canvases in the world lie behind all those on the screen.
    for (bool world : {true, false})
        for (Canvas* c : Canvas::All()) if ((c->mode == CanvasMode::World) == world) HitWalk(screen, hits).Run(c->gameObject);
}
std::vector<Graphic*> Pointers::RaycastAll(Vec2 screen) {
    std::vector<Graphic*> hits;
    Collect(screen, hits);
    std::reverse(hits.begin(), hits.end());
    return hits;
}
Graphic* Pointers::Raycast(Vec2 screen) {
    static std::vector<Graphic*> hits;
    Collect(screen, hits);
    return hits.empty() ? nullptr : hits.back();
}

bool IsInteractable(const GameObject* object) {
    for (const GameObject* o = object; o; o = o->Parent()) {
        auto group = o->GetComponent<CanvasGroup>();
        if (!group || !group->Enabled()) continue;
        if (!group->interactable) return false;
        if (group->ignoreParentGroups) return true;
    }
    return true;
}

// ---- calling the handlers ----

float Pointers::DragDistance() { return dragThreshold * float(Screen::height) / 1080; }
float IDragHandler::DragDistance() const { return Pointers::DragDistance(); }

namespace {
constexpr int Mouse = -1;                                 // the number of the mouse as a pointer: see Touch::id
constexpr double Lately = 0.04;                           // seconds after which a movement counts only a third as much as a new one
constexpr double ShortestRest = 0.03;                     // seconds. A frame may bring no news of a finger that moves

struct Press {
    PointerEvent event;
    Vec2 way;                                             // how far the finger went lately, in pixels
    double wayTime = 0, measured = 0;                     // wayTime: how many seconds that took. measured: when they were last counted
    bool down = false;
    Ref<GameObject> pressTarget, clickTarget, dragTarget; // each is the nearest object that handles it
    bool mayClick = false;
    std::vector<Ref<GameObject>> hovered;                 // from the touched object upwards
};
std::vector<Press> presses;                               // one for each finger that is or was down

template <class T> GameObject* HandlerOf(GameObject* from) {
    for (GameObject* o = from; o; o = o->Parent())
        for (Component* c : o->Components()) if (c->IsActiveAndEnabled() && dynamic_cast<T*>(c)) return o;
    return nullptr;
}

// Lifting, leaving and the end of a drag are also sent to components disabled meanwhile: whatever began also ends.
enum class Told { Awake, All };

template <class T, class Do> void Tell(const Ref<GameObject>& object, Do tell, Told who = Told::Awake) {
    if (!object) return;
    static std::vector<std::pair<Ref<Component>, T*>> handlers;   // used as a stack: nested calls append their entries and remove them again
    size_t from = handlers.size();
    for (Component* c : object->Components()) if (auto* h = dynamic_cast<T*>(c); h && (who == Told::All || c->IsActiveAndEnabled())) handlers.emplace_back(c, h);
    for (size_t i = from, end = handlers.size(); i < end; i++) {
        Component* c = handlers[i].first.get();
        T* handler = handlers[i].second;
        if (c) Guard(c->Type().name.c_str(), [&] { tell(*handler); });
    }
    handlers.resize(from);
}

bool CanClick(const GameObject* object) {
    bool can = false;
    if (object) for (Component* c : object->Components()) if (auto* h = dynamic_cast<IClickHandler*>(c)) can |= h->CanClick();
    return can;
}

// What was clicked last. If the click closed it, as in a dialog, quick taps that go on there must not reach what lay behind it.
struct LastClick {
    static constexpr double LongestPause = 0.3;           // the most seconds between two quick taps
    static constexpr double LongestSeries = 0.8;          // whoever still taps after so many seconds means what is there now
    static constexpr float LargestDistance = 40;          // in pixels of a screen that is 1080 high
    Ref<GameObject> target;
    Vec2 at;
    double time = -1, lastTap = -1;
    bool Uncovered(Vec2 here) const {
        const bool isQuick = Time::unscaledTime < std::min(lastTap + LongestPause, time + LongestSeries);
        return isQuick && !CanClick(target.get()) && Length(here - at) < LargestDistance * float(Screen::height) / 1080;
    }
} lastClick;

Press& PressOf(int pointer) {
    for (auto& p : presses) if (p.event.pointer == pointer) return p;
    presses.emplace_back().event.pointer = pointer;
    return presses.back();
}

void Hover(Press& p, GameObject* over) {
    static std::vector<Ref<GameObject>> now;
    now.clear();
    for (GameObject* o = over; o; o = o->Parent()) now.push_back(o);
    if (now == p.hovered) return;
    std::vector<Ref<GameObject>> before;
    before.swap(p.hovered);
    p.hovered = now;
    const PointerEvent e = p.event;
    auto missing = [](auto& list, auto& o) { return std::find(list.begin(), list.end(), o) == list.end(); };
    auto after = p.hovered;
    for (auto& o : before) if (o && missing(after, o)) Tell<IHoverHandler>(o, [&](auto& h) { h.OnPointerExit(e); }, Told::All);
    for (auto& o : after) if (o && missing(before, o)) Tell<IHoverHandler>(o, [&](auto& h) { h.OnPointerEnter(e); });
}

// Frames differ in length, and a phone looks where the finger is at times of its own. So one frame alone tells no speed.
void MeasureSpeed(Press& p, const Touch& touch) {
    const double passed = Time::realtime - p.measured;
    if (!touch.down && !touch.up && p.event.delta == Vec2{} && passed < ShortestRest) return;
    p.measured = Time::realtime;
    if (touch.down) { p.way = p.event.speed = {}; p.wayTime = 0; return; }
    if (touch.up && p.wayTime > 0) return;                // it was lifted before the end of this frame, nobody knows when
    const double kept = std::exp(-passed / Lately);
    p.way = p.way * float(kept) + p.event.delta;
    p.wayTime = p.wayTime * kept + passed;
    if (p.wayTime > 0) p.event.speed = p.way / float(p.wayTime);
}

void GiveUpPress(Press& p) {
    Ref<GameObject> target = p.pressTarget;
    p.pressTarget = p.clickTarget = nullptr;
    p.mayClick = false;
    const PointerEvent e = p.event;
    Tell<IPressHandler>(target, [&](auto& h) { h.OnPointerUp(e); }, Told::All);
}

void BeginDrag(int pointer, Vec2 from) {
    Press& p = PressOf(pointer);
    const Ref<GameObject> drag = p.dragTarget;
    for (Press& other : presses) if (&other != &p && other.event.dragging && other.dragTarget == drag) other.dragTarget = nullptr;
    p.event.dragging = true;
    PointerEvent e = p.event;
    e.position = from;
    if (!(p.pressTarget == drag) && !(p.clickTarget == drag)) GiveUpPress(p);
    Tell<IDragHandler>(drag, [&](auto& h) { h.OnBeginDrag(e); });
}

void Down(int pointer, GameObject* over) {
    const Ref<GameObject> drag = HandlerOf<IDragHandler>(over);
    bool wasRunning = false;
    Tell<IDragHandler>(drag, [&](auto& h) { wasRunning |= h.Stop(); });
    Press& p = PressOf(pointer);
    p.down = true;
    p.event.pressPosition = p.event.position;
    p.event.delta = {};
    p.event.dragging = false;
    p.event.pressed = over;
    p.dragTarget = drag;
    if (wasRunning) return BeginDrag(pointer, p.event.position);
    p.pressTarget = HandlerOf<IPressHandler>(over);
    p.clickTarget = HandlerOf<IClickHandler>(over);
    // What becomes clickable under the finger isn't clicked, nor what the last click has just uncovered.
    const bool goesOn = lastClick.Uncovered(p.event.position);
    if (goesOn) lastClick.lastTap = Time::unscaledTime;
    p.mayClick = CanClick(p.clickTarget.get()) && !goesOn;
    const PointerEvent e = p.event;
    Ref<GameObject> target = p.pressTarget;
    Tell<IPressHandler>(target, [&](auto& h) { h.OnPointerDown(e); });
}

float DragDistanceOf(const GameObject& target) {
    for (Component* c : target.Components()) if (auto* h = dynamic_cast<IDragHandler*>(c)) return h->DragDistance();
    return 0;
}

void Move(int pointer) {
    Press& p = PressOf(pointer);
    if (!p.down || !p.dragTarget) return;
    if (!p.event.dragging) {
        const float threshold = DragDistanceOf(*p.dragTarget);
        const Vec2 way = p.event.position - p.event.pressPosition;
        if (Length(way) < threshold) return;
        BeginDrag(pointer, p.event.pressPosition + way * (threshold / std::max(Length(way), 1.f)));
    }
    const PointerEvent e = PressOf(pointer).event;
    if (e.delta.x || e.delta.y) Tell<IDragHandler>(PressOf(pointer).dragTarget, [&](auto& h) { h.OnDrag(e); });
}

void Up(int pointer, GameObject* over, bool click) {
    Press& p = PressOf(pointer);
    if (!p.down) return;
    p.down = false;
    const PointerEvent e = p.event;
    Ref<GameObject> press = p.pressTarget, drag = p.dragTarget, clicked = p.clickTarget;
    bool mayClick = p.mayClick && click;
    p.pressTarget = p.clickTarget = p.dragTarget = nullptr;
    p.event.dragging = false;
    Tell<IPressHandler>(press, [&](auto& h) { h.OnPointerUp(e); }, Told::All);
    if (e.dragging) Tell<IDragHandler>(drag, [&](auto& h) { h.OnEndDrag(e); }, Told::All);
    if (!mayClick || !clicked || HandlerOf<IClickHandler>(over) != clicked || !CanClick(clicked.get())) return;
    lastClick = {clicked, e.position, Time::unscaledTime, Time::unscaledTime};
    Tell<IClickHandler>(clicked, [&](auto& h) { h.OnPointerClick(e); });
}
}

void Pointers::Step() {
    auto under = [](Vec2 at) { Graphic* g = Raycast(at); return g ? g->gameObject : nullptr; };
    auto moveTo = [](int pointer, Vec2 at) { auto& e = PressOf(pointer).event; e.delta = at - e.position; e.position = at; };

    for (const Touch& t : Input::Touches()) {
        if (t.down) PressOf(t.id).event.position = t.start;
        moveTo(t.id, t.position);
        MeasureSpeed(PressOf(t.id), t);
        Ref<GameObject> over = under(t.position);
        Hover(PressOf(t.id), over.get());
        if (t.down) Down(t.id, over.get());
        Move(t.id);
        if (!t.up) continue;
        Up(t.id, over.get(), !t.lost);
        if (t.id == Mouse) continue;                      // it still hovers
        Hover(PressOf(t.id), nullptr);
        std::erase_if(presses, [&](auto& p) { return p.event.pointer == t.id; });
    }
    if (Input::HasTouchscreen()) return;
    if (Vec2 at = Input::MousePosition(); Input::Touches().empty() && !(at == PressOf(Mouse).event.position)) {
        moveTo(Mouse, at);
        Hover(PressOf(Mouse), under(at));
    }
    if (Vec2 wheel = Input::Wheel(); wheel.x || wheel.y) {
        PointerEvent e = PressOf(Mouse).event;
        e.scroll = wheel;
        Ref<GameObject> target = HandlerOf<IScrollHandler>(under(e.position));
        Tell<IScrollHandler>(target, [&](auto& h) { h.OnScroll(e); });
    }
}

void Pointers::Release() {
    std::vector<int> all;
    for (auto& p : presses) all.push_back(p.event.pointer);
    for (int pointer : all) { Up(pointer, nullptr, false); Hover(PressOf(pointer), nullptr); }
    presses.clear();
    lastClick = {};
}
