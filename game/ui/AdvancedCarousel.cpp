#include "game/ui/AdvancedCarousel.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"
#include "game/ui/ICarouselChild.h"
#include <numeric>

namespace {
constexpr float SnapDistance = 0.001f;                    // this near, a snap has arrived
constexpr int MostCardsToEachSide = 12;                   // however wide the screen and narrow the cards
constexpr float SlowTurn = 1;                             // items a second: a touch on a row that turns more slowly is also meant for the item
constexpr double TapPause = 0.15;                         // seconds after a drag: its end isn't a tap
}

// On each item: a tap brings it to the middle.
class CarouselTapForwarder final : public Component, public IClickHandler {
public:
    Ref<AdvancedCarousel> carousel;
    void OnPointerClick(const PointerEvent&) override { if (carousel) carousel->HandleTap(gameObject); }
};
COMPONENT(CarouselTapForwarder)

void CarouselLayoutSettings::Describe(Fields& f) {
    FIELDS(spacing, lerpSpeed, maxYRotation, edgeScale, centerScale, maxZOffset, maxVisibleSide, depthCurve, rotationCurve, spacingCurve, alphaCurve);
}
void CarouselEasingSettings::Describe(Fields& f) { FIELDS(positionCurve, rotationCurve, scaleCurve); }
void CarouselDragSettings::Describe(Fields& f) { FIELDS(allowDragSwipe, swipeSensitivity, dragDeadZonePixels, selectOnRelease, tapToSelect); }
void CarouselInertiaSettings::Describe(Fields& f) { FIELDS(useInertia, initialVelocityScale, deceleration, minVelocity, snapAfterInertia); }
void CarouselSnapSettings::Describe(Fields& f) { FIELDS(snapOnSelect, selectedIndex, snapThreshold); }
ASSET(AdvancedCarouselSettings)
void AdvancedCarouselSettings::Describe(Fields& f) { FIELDS(layout, easing, drag, inertia, snap); }

COMPONENT(AdvancedCarousel)
void AdvancedCarousel::Describe(Fields& f) {
    FIELDS(settings, actionButton);
    SHOW(_selectedIndex, _currentIndex);
}

// ---- its items ----

void AdvancedCarousel::Awake() { if (actionButton) actionButton->onPress.Add(this, &AdvancedCarousel::OnActionPressed); }

void AdvancedCarousel::OnEnable() {
    if (!settings) {
        Logger::LogError("[AdvancedCarousel] Settings asset is required on " + gameObject->name + "!", Tags::Debug);
        return SetEnabled(false);
    }
    if (!GetComponent<Graphic>()) gameObject->AddComponent<Image>()->color = {0, 0, 0, 0};   // touches between the items count, too
    _selectedIndex = settings->snap.selectedIndex;
    _dragActive = _inertiaActive = _snapActive = _thrown = false;
    Rebuild();
}

void AdvancedCarousel::Rebuild() {
    if (!settings) return;
    CollectItems();
    _selectedIndex = Clamped(_selectedIndex);
    _currentIndex = float(_selectedIndex);
    Layout(true);
}

AdvancedCarousel::ChildInfo AdvancedCarousel::ItemOf(GameObject* child, int index) {
    if (!settings->layout.alphaCurve.Empty()) child->GetOrAddComponent<CanvasGroup>();
    if (settings->drag.tapToSelect) child->GetOrAddComponent<CarouselTapForwarder>()->carousel = this;
    std::vector<ICarouselChild*> told;
    child->GetComponentsInChildren(told, true);
    return {child, index, {told.begin(), told.end()}, child->GetComponent<ICarouselScaleHandler>(), child->GetComponent<CanvasGroup>()};
}

void AdvancedCarousel::CollectItems() {
    _itemsChanged = false;
    if (_card) {                                          // each is set up again
        for (auto& item : _items) item.index = -1;
        return;
    }
    // Restores the items' own order, which SortByDepth has changed.
    _reordering = true;
    int place = 0;
    for (auto& item : _items) if (item.object && item.object->Parent() == gameObject) item.object->SetSiblingIndex(place++);
    _reordering = false;
    _items.clear();

    const std::vector<GameObject*> children(gameObject->Children().begin(), gameObject->Children().end());
    for (GameObject* child : children) {
        const bool onCanvas = RectTransform::Of(child) || child->GetComponent<Graphic>();   // a graphic without a size gets its rectangle only when it is enabled
        if (child->ActiveInHierarchy() && onCanvas) _items.push_back(ItemOf(child, int(_items.size())));
    }
    _count = int(_items.size());
}

// ---- a list ----

void AdvancedCarousel::ShowList(int count, Template* card) {
    if (!_card) _items.clear();
    _card = card;
    _count = count;
    Rebuild();
}

GameObject* AdvancedCarousel::CardOf(int index) const {
    auto card = std::ranges::find(_items, index, &ChildInfo::index);
    return index >= 0 && card != _items.end() ? card->object.get() : nullptr;
}

int AdvancedCarousel::CardsToEachSide() const {
    const float wide = RectTransform::Need(gameObject)->Size().x / 2 + settings->layout.spacing;
    int cards = 1;
    while (cards < MostCardsToEachSide && OffsetOf(float(cards)) < wide) cards++;
    return cards;
}

// With n cards, each shows every nth entry of the list: only one of those is in view at a time.
void AdvancedCarousel::DressCards() {
    _reordering = true;                                   // ignores the changes made here
    const int side = CardsToEachSide(), cards = 2 * side + 1, first = RoundHalfEven(_currentIndex) - side;
    if (int(_items.size()) < cards) {
        for (auto& item : _items) item.index = -1;
        while (int(_items.size()) < cards) _items.push_back(ItemOf(Instantiate(_card.get(), gameObject), -1));
    }
    for (int i = first; i < first + int(_items.size()); i++) {
        ChildInfo& item = _items[size_t(i + int(_items.size())) % _items.size()];
        const bool seen = i >= 0 && i < _count;
        if (item.object->ActiveSelf() != seen) item.object->SetActive(seen);
        const int before = std::exchange(item.index, seen ? i : -1);
        if (!seen || before == i) continue;
        OnDress(item.object.get(), i);
        Place(item, true);
    }
    _reordering = false;
}

// ---- choosing ----

void AdvancedCarousel::Select(int index) {
    _inertiaActive = _thrown = false;                     // a row that was thrown goes there, too
    index = Clamped(index);
    if (std::exchange(_selectedIndex, index) != index) OnSelectedChanged(index);
}

void AdvancedCarousel::SelectRelative(int delta) {
    ForceStopInertia(false);
    SnapToIndex(_selectedIndex + delta, false);           // after several quick presses, those that it passes aren't chosen
}

void AdvancedCarousel::SetSelectedImmediate(int index) {
    Select(index);
    _currentIndex = float(_selectedIndex);
    if (settings) Layout(true);
    OnSnapComplete(_selectedIndex);
}

void AdvancedCarousel::SnapToIndex(int index, bool instant) {
    Select(index);
    _snapActive = !instant;
    if (!instant) return OnSnapStarted(_selectedIndex);
    _currentIndex = float(_selectedIndex);
    OnSnapComplete(_selectedIndex);
}

void AdvancedCarousel::StayAt(int index) {
    if (std::exchange(_dragActive, false)) OnDragEndEvent();
    SnapToIndex(index, false);
}

void AdvancedCarousel::ForceStopInertia(bool cancelSnap) {
    if (_thrown) {                                        // it stays here, and doesn't run back to the item selected before
        _currentIndex = SeenIndex();
        Select(SnapIndex());
        TellCentered();
    }
    if (cancelSnap && std::exchange(_snapActive, false)) OnSnapCancelled();
}

void AdvancedCarousel::HandleTap(const GameObject* object) {
    auto item = std::ranges::find(_items, object, [](auto& i) { return i.object.get(); });
    if (Time::realtime - _lastDragEndTime < TapPause || item == _items.end() || item->index < 0) return;
    const int index = item->index;
    OnTapped(index);
    if (index != RoundHalfEven(_currentIndex)) SnapToIndex(index, false);
}

int AdvancedCarousel::SnapIndex() const {
    float whole = std::floor(_currentIndex);
    return Clamped(int(whole) + (_currentIndex - whole >= settings->snap.snapThreshold));
}

void AdvancedCarousel::OnActionPressed() {
    _thrown |= _dragActive;                               // one that another finger drags stops, too
    ForceStopInertia(false);
    StayAt(_selectedIndex);
    _currentIndex = float(_selectedIndex);                // an item that was tapped is meant, even if it is still on its way
    TellCentered();
}

float AdvancedCarousel::SeenIndex() const {
    float seen = _currentIndex, nearest = Infinity;
    for (auto& item : _items) {
        const float x = item.object && item.index >= 0 ? item.object->LocalPosition().x : Infinity;
        if (std::abs(x) >= std::abs(nearest)) continue;
        nearest = x;
        seen = float(item.index) - x / std::max(settings->layout.spacing, 1.f);
    }
    return seen;
}

// ---- dragging ----

float AdvancedCarousel::IndicesPerPixel() const {         // the items stay under the finger on every screen
    Canvas* canvas = RectTransform::Need(gameObject)->GetCanvas();
    return settings->drag.swipeSensitivity / (std::max(settings->layout.spacing, 1.f) * std::max(canvas ? canvas->ScaleFactor() : 1, 0.0001f));
}

bool AdvancedCarousel::Stop() {
    const bool wasRunning = _thrown && std::abs(_currentIndex - SeenIndex()) * settings->layout.lerpSpeed > SlowTurn;
    ForceStopInertia(false);
    return wasRunning;
}

void AdvancedCarousel::OnBeginDrag(const PointerEvent& e) {
    if (!settings || !settings->drag.allowDragSwipe) return;
    ForceStopInertia(false);
    _dragActive = true;
    _dragExceededDeadZone = _snapActive = false;
    _dragStartX = e.position.x;
    _dragStartIndex = _currentIndex = SeenIndex();
    OnDragBeginEvent();
}

void AdvancedCarousel::OnDrag(const PointerEvent& e) {
    if (!_dragActive) return;
    const float perPixel = IndicesPerPixel(), x = e.position.x;
    Canvas* canvas = RectTransform::Need(gameObject)->GetCanvas();
    float deadZone = settings->drag.dragDeadZonePixels * (canvas ? canvas->ScaleFactor() : 1);
    if (!_dragExceededDeadZone && std::abs(x - e.pressPosition.x) < deadZone) return;
    _dragExceededDeadZone = true;
    _currentIndex = Clamp(_dragStartIndex - (x - _dragStartX) * perPixel, 0.f, float(std::max(Count() - 1, 0)));
}

void AdvancedCarousel::OnEndDrag(const PointerEvent& e) {
    if (!std::exchange(_dragActive, false)) return;
    _lastDragEndTime = Time::realtime;
    if (_dragExceededDeadZone) {
        const bool atOnce = settings->snap.snapOnSelect;
        const float velocity = -e.speed.x * IndicesPerPixel() * settings->inertia.initialVelocityScale;
        if (settings->inertia.useInertia && std::abs(velocity) > settings->inertia.minVelocity) {
            if (!settings->drag.selectOnRelease) Select(RoundHalfEven(_currentIndex));
            _inertiaVelocity = velocity;
            _inertiaActive = _thrown = true;
        } else if (settings->drag.selectOnRelease) {
            int index = SnapIndex();
            if (index != _selectedIndex) SnapToIndex(index, atOnce);
            else if (atOnce) _currentIndex = float(index);
            if (atOnce) OnSnapComplete(index);
        }
    }
    OnDragEndEvent();
}

// ---- the frame ----

void AdvancedCarousel::LateUpdate() {
    if (_itemsChanged) {
        CollectItems();
        if (Count() > 0 && _selectedIndex >= Count()) Select(Count() - 1);   // the selected one was destroyed
    }
    if (Input::KeyDown("Left")) SelectRelative(-1);
    if (Input::KeyDown("Right")) SelectRelative(1);

    float part = 1 - std::exp(-settings->layout.lerpSpeed * Time::unscaledDeltaTime);
    _posAlpha = Along(settings->easing.positionCurve, part);
    _rotAlpha = Along(settings->easing.rotationCurve, part);
    _scaleAlpha = Along(settings->easing.scaleCurve, part);

    if (_inertiaActive) StepInertia(Time::unscaledDeltaTime);
    else if (!_dragActive) Glide();
    Layout(false);
}

void AdvancedCarousel::StepInertia(float deltaTime) {
    float last = float(std::max(Count() - 1, 0)), wanted = _currentIndex + _inertiaVelocity * deltaTime;
    _currentIndex = Clamp(wanted, 0.f, last);
    if (wanted <= 0 || wanted >= last) _inertiaVelocity = 0;
    _inertiaVelocity *= std::exp(-settings->inertia.deceleration * deltaTime);
    if (std::abs(_inertiaVelocity) >= settings->inertia.minVelocity) return;
    _inertiaActive = false;
    if (settings->inertia.snapAfterInertia) SnapToIndex(SnapIndex(), false);
    _thrown = true;                                       // the snap chose, not the player
}

void AdvancedCarousel::Glide() {
    float target = float(_selectedIndex);
    _currentIndex = Lerp(_currentIndex, target, Clamp01(_posAlpha));
    if (!_snapActive || std::abs(target - _currentIndex) >= SnapDistance) return;
    _currentIndex = target;
    _snapActive = false;
    OnSnapComplete(_selectedIndex);
}

// ---- where the items are ----

void AdvancedCarousel::Layout(bool instant) {
    if (_card) DressCards();
    if (Count() == 0) return;
    for (auto& item : _items) if (item.object && item.index >= 0) Place(item, instant);
    SortByDepth();
    TellCentered();
}

void AdvancedCarousel::TellCentered() {
    const int centered = Clamped(RoundHalfEven(_currentIndex));
    if (std::exchange(_lastCenteredIndex, centered) != centered) OnCenteredChanged(centered);
}

void AdvancedCarousel::Place(const ChildInfo& item, bool instant) {
    const CarouselLayoutSettings& look = settings->layout;
    GameObject& object = *item.object;
    const float way = float(item.index) - _currentIndex, side = way < 0 ? -1.f : 1.f;
    const float away = Clamp01(std::abs(way) / float(std::max(look.maxVisibleSide, 1)));
    const float depth = Clamp01(Along(look.depthCurve, 1 - away));
    auto towards = [instant](const auto& from, const auto& to, float part) { return instant ? to : Lerp(from, to, Clamp01(part)); };

    const Vec3 at = object.LocalPosition();
    const Vec3 target{side * OffsetOf(std::abs(way)), at.y, look.maxZOffset * (1 - depth)};
    object.SetLocalPosition(towards(at, target, _posAlpha));

    const Quat turn = Quat::Axis({0, 1, 0}, -side * Clamp01(Along(look.rotationCurve, away)) * look.maxYRotation);
    object.SetLocalRotation(instant ? turn : Quat::Lerp(object.LocalRotation(), turn, Clamp01(_rotAlpha)));

    const float scale = Lerp(look.edgeScale, look.centerScale, depth);
    if (item.scaleHandler) item.scaleHandler->SetCarouselScale(scale, _scaleAlpha, instant);
    else object.SetLocalScale(towards(object.LocalScale(), Vec3{scale, scale, scale}, _scaleAlpha));

    if (item.canvasGroup && !look.alphaCurve.Empty()) item.canvasGroup->alpha = look.alphaCurve.Evaluate(away);
    for (auto& child : item.children) if (child) child->OnCarouselUpdate(1 - away);
}

float AdvancedCarousel::OffsetOf(float distance) const {
    const CarouselLayoutSettings& look = settings->layout;
    if (look.spacingCurve.Empty()) return look.spacing * distance;
    float offset = 0, end = float(std::max(look.maxVisibleSide, 1));
    for (float from = 0; from < distance; from++) {       // each gap as wide as the curve is in its middle
        float length = std::min(1.f, distance - from);
        offset += length * look.spacing * look.spacingCurve.Evaluate(Clamp01((from + length / 2) / end));
    }
    return offset;
}

// The nearest is drawn last, over the others.
void AdvancedCarousel::SortByDepth() {
    _sortBuffer.resize(_items.size());
    std::iota(_sortBuffer.begin(), _sortBuffer.end(), 0);
    auto away = [this](int i) { return std::abs(float(_items[size_t(i)].index) - _currentIndex); };
    std::ranges::sort(_sortBuffer, [&](int a, int b) { return away(a) != away(b) ? away(a) > away(b) : a < b; });
    _reordering = true;
    for (int rank = 0; rank < int(_items.size()); rank++) {
        GameObject* object = _items[size_t(_sortBuffer[size_t(rank)])].object.get();
        if (object && object->SiblingIndex() != rank) object->SetSiblingIndex(rank);
    }
    _reordering = false;
}
