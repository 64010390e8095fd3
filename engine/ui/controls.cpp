#include "engine/ui/controls.h"
#include "engine/base/time.h"
#include "engine/ui/canvas.h"

// ---- what all share ----

void ColorBlock::Describe(Fields& f) { FIELDS(normal, highlighted, pressed, disabled, fadeDuration); }
void Control::Describe(Fields& f) {
    FIELDS(interactable, colors);
    f.Add(false, "graphic", target);                      // so named that no inner object called `target` is taken for it
    SHOW(_pressed);
}

bool Control::IsInteractable() const { return interactable && IsActiveAndEnabled() && ::IsInteractable(gameObject); }

// Controls that only wait for the entrance of their screen don't look disabled.
Color Control::Wanted() const {
    return !interactable ? colors.disabled : !IsInteractable() ? colors.normal : _pressed ? colors.pressed : _hovered ? colors.highlighted : colors.normal;
}

void Control::Show(const Color& tint) {
    _shown = tint;
    if (Graphic* g = target ? target.get() : GetComponent<Graphic>()) g->tint = tint;
}

void Control::OnEnable() { Show(Wanted()); }
void Control::OnDisable() { _pressed = _hovered = false; }
void Control::OnPointerDown(const PointerEvent&) { _pressed = IsInteractable(); }
void Control::OnPointerUp(const PointerEvent&) { _pressed = false; }
void Control::OnPointerEnter(const PointerEvent&) { _hovered = true; }
void Control::OnPointerExit(const PointerEvent&) { _hovered = false; }

void Control::Update() {
    Color wanted = Wanted(), next = _shown;
    if (wanted == _shown) return;
    float step = colors.fadeDuration > 0 ? Time::unscaledDeltaTime / colors.fadeDuration : 1;
    for (float Color::* part : {&Color::r, &Color::g, &Color::b, &Color::a}) next.*part = MoveTowards(next.*part, wanted.*part, step);
    Show(next);
}

// ---- buttons and toggles ----

COMPONENT(Button)
void Button::Describe(Fields& f) {
    Control::Describe(f);
    FIELDS(clickSound);
}
void Button::OnPointerDown(const PointerEvent& e) {
    Control::OnPointerDown(e);
    if (IsInteractable()) onPress();
}
void Button::Click() {
    if (!IsInteractable()) return;
    if (PlaySound && !clickSound.empty()) PlaySound(clickSound);
    onClick();
}

COMPONENT(Toggle)
void Toggle::Describe(Fields& f) {
    Control::Describe(f);
    FIELDS(checkmark, isOn);
}
void Toggle::OnEnable() {
    Control::OnEnable();
    if (checkmark) checkmark->SetEnabled(isOn);
}
void Toggle::Set(bool on, bool notify) {
    if (isOn == on) return;
    isOn = on;
    if (checkmark) checkmark->SetEnabled(on);
    if (notify) onValueChanged(on);
}

// ---- sliders ----

static bool IsUpright(Align direction) { return direction == Align::Top || direction == Align::Bottom; }
static bool IsBackwards(Align direction) { return direction == Align::Left || direction == Align::Bottom; }

COMPONENT(Slider)
void Slider::Describe(Fields& f) {
    Control::Describe(f);
    FIELDS(minValue, maxValue, wholeNumbers, direction, fillRect, handleRect, value);
}
void Slider::OnEnable() {
    Control::OnEnable();
    SetValue(value, false);
    Show();
}

void Slider::SetValue(float v, bool notify) {
    if (std::isnan(v)) return;
    if (wholeNumbers) v = float(RoundHalfEven(v));
    v = std::max(minValue, std::min(v, maxValue));
    if (v == value) return;
    value = v;
    Show();
    if (notify) onValueChanged(value);
}
void Slider::SetRange(float min, float max) {
    minValue = min;
    maxValue = max;
    SetValue(value, false);
    Show();
}

void Slider::Show() {
    bool upright = IsUpright(direction), backwards = IsBackwards(direction);
    float n = NormalizedValue(), at = backwards ? 1 - n : n, from = backwards ? at : 0, until = backwards ? 1 : at;
    if (fillRect) {
        Vec2 low, high{1, 1};
        (upright ? low.y : low.x) = from;
        (upright ? high.y : high.x) = until;
        fillRect->SetAnchors(low, high);
    }
    if (handleRect) {
        Vec2 min = handleRect->AnchorMin(), max = handleRect->AnchorMax();
        (upright ? min.y : min.x) = at;
        (upright ? max.y : max.x) = at;
        handleRect->SetAnchors(min, max);
    }
}

void Slider::Follow(const PointerEvent& e) {
    if (!IsInteractable()) return;
    RectTransform* moved = handleRect ? handleRect.get() : fillRect.get();
    GameObject* track = moved && moved->gameObject->Parent() ? moved->gameObject->Parent() : gameObject;
    auto* area = RectTransform::Need(track);
    Vec2 local;
    if (!area->ScreenToLocal(e.position, local)) return;
    Rect r = area->LocalRect();
    float n = IsUpright(direction) ? InverseLerp(r.y, r.Top(), local.y) : InverseLerp(r.x, r.Right(), local.x);
    SetValue(Lerp(minValue, maxValue, IsBackwards(direction) ? 1 - n : n));
}
void Slider::OnPointerDown(const PointerEvent& e) {
    Control::OnPointerDown(e);
    Follow(e);
}
void Slider::OnDrag(const PointerEvent& e) { Follow(e); }

// ---- scrolling ----

static constexpr float SlowScroll = 100;                  // units a second: a touch on content that runs more slowly is also meant for what it touches

COMPONENT(ScrollArea)
void ScrollArea::Describe(Fields& f) {
    FIELDS(content, horizontal, vertical, inertia, deceleration, elasticity, wheelSpeed);
    SHOW(_velocity);
}

// The gap between the content and the edge of the view after such a move; 0 if there is none.
Vec2 ScrollArea::Gap(Vec2 move) const {
    Rect view = RectTransform::Need(gameObject)->LocalRect(), c = content->LocalRect();
    Vec3 scale = content->gameObject->LocalScale(), at = gameObject->ToLocal(content->gameObject->Position());
    auto gap = [](float low, float high, float from, float to) {   // content from low to high in a view from `from` to `to`
        if (high - low <= to - from) return to - high;    // shorter than the view: it stays at the upper end
        return low > from ? from - low : high < to ? to - high : 0;
    };
    float x = at.x + move.x, y = at.y + move.y;
    float left = x + c.x * scale.x, right = x + c.Right() * scale.x;
    return {!horizontal ? 0 : right - left <= view.width ? view.x - left : gap(left, right, view.x, view.Right()),
            !vertical ? 0 : gap(y + c.y * scale.y, y + c.Top() * scale.y, view.y, view.Top())};
}

void ScrollArea::MoveBy(Vec2 move) {
    if (!horizontal) move.x = 0;
    if (!vertical) move.y = 0;
    if (!move.x && !move.y) return;
    content->SetAnchoredPosition(content->AnchoredPosition() + move);
    if (!onValueChanged.Empty()) onValueChanged(NormalizedPosition());
}

Vec2 ScrollArea::NormalizedPosition() const {
    Rect view = RectTransform::Need(gameObject)->LocalRect(), c = content->LocalRect();
    Vec3 at = gameObject->ToLocal(content->gameObject->Position());
    Vec2 hidden{c.width - view.width, c.height - view.height};
    return {hidden.x > 0 ? (view.x - at.x - c.x) / hidden.x : 0, hidden.y > 0 ? (view.y - at.y - c.y) / hidden.y : 1};
}

void ScrollArea::Reveal(const RectTransform& item) {
    Rect view = RectTransform::Need(gameObject)->LocalRect();
    Vec2 low = gameObject->ToLocal(item.WorldPoint({0, 0})).xy(), high = gameObject->ToLocal(item.WorldPoint({1, 1})).xy();
    _velocity = {};
    auto way = [](float low, float high, float from, float to) { return high > to ? to - high : low < from ? from - low : 0; };
    MoveBy({way(low.x, high.x, view.x, view.Right()), way(low.y, high.y, view.y, view.Top())});
}

bool ScrollArea::Stop() { return Length(std::exchange(_velocity, {})) > SlowScroll; }

void ScrollArea::OnBeginDrag(const PointerEvent& e) {
    _velocity = {};
    _dragging = content && RectTransform::Need(gameObject)->ScreenToLocal(e.position, _grab);
}
void ScrollArea::OnDrag(const PointerEvent& e) {
    Vec2 local;
    if (!_dragging || !content || !RectTransform::Need(gameObject)->ScreenToLocal(e.position, local)) return;
    Vec2 move = local - _grab, before = Gap({}), gap = Gap(move);
    _grab = local;
    for (float Vec2::* axis : {&Vec2::x, &Vec2::y})       // beyond its end it follows the finger only half way, or not at all
        if (gap.*axis) move.*axis += elasticity > 0 ? (gap.*axis - before.*axis) / 2 : gap.*axis;
    MoveBy(move);
}
void ScrollArea::OnEndDrag(const PointerEvent& e) {
    Canvas* canvas = RectTransform::Need(gameObject)->GetCanvas();
    if (!std::exchange(_dragging, false) || !content || !canvas) return;
    const Vec2 gap = Gap({}), speed = e.speed / canvas->ScaleFactor();
    _velocity = {horizontal && !gap.x ? speed.x : 0, vertical && !gap.y ? speed.y : 0};   // from beyond its end it only springs back
}

void ScrollArea::OnScroll(const PointerEvent& e) {
    if (!content) return;
    Vec2 move{-e.scroll.x * wheelSpeed, -e.scroll.y * wheelSpeed};
    if (horizontal && !vertical && !e.scroll.x) move.x = e.scroll.y * wheelSpeed;
    _velocity = {};
    MoveBy(move + Gap(move));
}

void ScrollArea::OnDisable() {                            // when it is enabled again, it stands still
    _velocity = {};
    _dragging = false;
    if (content && !gameObject->IsDestroyed()) MoveBy(Gap({}));
}

void ScrollArea::LateUpdate() {
    float dt = Time::unscaledDeltaTime;
    if (!content || _dragging || dt <= 0) return;
    Vec2 gap = Gap({}), move;
    for (float Vec2::* axis : {&Vec2::x, &Vec2::y}) {
        if (std::abs(gap.*axis) > 0.01f) {
            if (elasticity <= 0) { move.*axis = gap.*axis; _velocity.*axis = 0; }
            else move.*axis = SmoothDamp(0, gap.*axis, _velocity.*axis, elasticity, Infinity, dt);
        } else if (inertia) {
            _velocity.*axis *= std::pow(deceleration, dt);
            if (std::abs(_velocity.*axis) < 1) _velocity.*axis = 0;
            move.*axis = _velocity.*axis * dt;
        } else _velocity.*axis = 0;
    }
    MoveBy(move);
}
