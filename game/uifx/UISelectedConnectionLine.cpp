#include "game/uifx/UISelectedConnectionLine.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/ui/image.h"
#include "game/core/Swing.h"
#include "game/core/Tween.h"

static constexpr float ShortestFade = 0.001f, FirstBend = 0.05f, LastBend = 0.95f;

COMPONENT(UISelectedConnectionLine)
void UISelectedConnectionLine::Describe(Fields& f) {
    FIELDS(routing, bendBalance, lineThickness, pulseSpeed, minAlpha, maxAlpha, showDuration, hideDuration);
}

void UISelectedConnectionLine::Awake() { _segments.push_back(GetComponent<Image>()); }

bool UISelectedConnectionLine::IsActive() const { return gameObject->ActiveSelf(); }

void UISelectedConnectionLine::ShowBetween(RectTransform* source, RectTransform* target) {
    _source = source;
    _target = target;
    if (!source || !target) return Hide();
    gameObject->SetActive(true);
    _shown = true;                                        // only now, so that it fades in
    StopRoutine(_routine);
    _routine = StartRoutine(Fade(1, showDuration));
}

void UISelectedConnectionLine::Hide() {
    _shown = false;
    StopRoutine(_routine);
    if (IsActive()) _routine = StartRoutine(Fade(0, hideDuration));
}

Routine UISelectedConnectionLine::Fade(float to, float duration) {
    const float from = _currentAlpha;
    auto step = [&](float t) { _currentAlpha = Lerp(from, to, Clamp01(t)); };
    co_await TweenSteps(std::max(duration, ShortestFade), step);
    _currentAlpha = to;
    if (to <= 0) gameObject->SetActive(false);
}

void UISelectedConnectionLine::OnEnable() { _currentAlpha = _shown ? 1 : 0; }   // a fade that was interrupted has ended

void UISelectedConnectionLine::OnDisable() {
    _segments[0]->color.a = 0;                            // what it joined may be gone when it is enabled again
    for (size_t i = 1; i < _segments.size(); i++) if (_segments[i]) _segments[i]->gameObject->SetActive(false);
}

int UISelectedConnectionLine::FindPath(Vec2 from, Vec2 to) {
    const Vec2 turn = from + (to - from) * Clamp(bendBalance, FirstBend, LastBend);
    switch (routing) {
        case RoutingMode::LBendHorizontalFirst: _path = {from, {to.x, from.y}, to}; return 2;
        case RoutingMode::LBendVerticalFirst: _path = {from, {from.x, to.y}, to}; return 2;
        case RoutingMode::ZBendHorizontalFirst: _path = {from, {turn.x, from.y}, {turn.x, to.y}, to}; return 3;
        case RoutingMode::ZBendVerticalFirst: _path = {from, {from.x, turn.y}, {to.x, turn.y}, to}; return 3;
        default: _path = {from, to}; return 1;
    }
}

Image& UISelectedConnectionLine::Segment(size_t index) {
    if (index >= _segments.size()) {
        auto* piece = new GameObject(Format("{0}_Segment_{1}", gameObject->name, int(index)), gameObject->Parent());
        piece->SetSiblingIndex(gameObject->SiblingIndex());
        _segments.push_back(piece->AddComponent<Image>());
        CopyRecord(_segments.back().get(), _segments[0].get(), TypeInfoOf<Image>());
    }
    return *_segments[index];
}

void UISelectedConnectionLine::LateUpdate() {
    if (!_source || !_target) return;
    GameObject* parent = gameObject->Parent();
    const int pieces = FindPath(parent->ToLocal(_source->gameObject->Position()).xy(), parent->ToLocal(_target->gameObject->Position()).xy());
    const float alpha = Lerp(minAlpha, maxAlpha, Swing(Time::realtime * pulseSpeed)) * _currentAlpha;
    for (size_t i = 0; i < std::max(size_t(pieces), _segments.size()); i++) {
        Image& piece = Segment(i);
        if (i > 0) piece.gameObject->SetActive(int(i) < pieces);
        if (int(i) >= pieces) continue;
        const Vec2 from = _path[i], way = _path[i + 1] - from;
        RectTransform& rect = *piece.Transform();
        rect.SetAnchors({0.5f, 0.5f});
        rect.SetPivot({0.5f, 0.5f});
        rect.SetSizeDelta({Length(way), lineThickness});
        piece.gameObject->SetPosition(parent->ToWorld({from + way / 2, 0}));
        piece.gameObject->SetLocalRotation(Quat::Angle(AngleOf(way)));
        piece.color.a = alpha;
    }
}
