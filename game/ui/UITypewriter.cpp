#include "game/ui/UITypewriter.h"
#include "engine/base/time.h"
#include "engine/ui/text.h"

static constexpr int AllCharacters = -1;

COMPONENT(UITypewriter)
void UITypewriter::Describe(Fields& f) { FIELDS(charactersPerSecond, startDelay, useUnscaledTime); }
void UITypewriter::Awake() { _text = GetComponent<Text>(); }

void UITypewriter::Play(const std::string& text, std::function<void()> onComplete) {
    if (!_text) _text = GetComponent<Text>();             // may be called before Awake
    if (!_text) return;
    _targetText = text;
    StopRoutine(_routine);
    gameObject->SetActive(true);
    _text->text = _targetText;
    _text->maxVisibleCharacters = 0;
    if (IsActiveAndEnabled()) {
        RoutineHandle reveal = StartRoutine(Reveal(std::move(onComplete)));
        if (reveal) _routine = reveal;                    // null: it has ended already, and the callback may have started the next text
        return;
    }
    _text->maxVisibleCharacters = AllCharacters;
    if (onComplete) onComplete();
}

Routine UITypewriter::Reveal(std::function<void()> onComplete) {
    if (startDelay > 0) {
        if (useUnscaledTime) co_await RealSeconds(startDelay); else co_await Seconds(startDelay);
    }
    const int total = _text->ParsedLength();
    const float rate = std::max(charactersPerSecond, 1.f);
    for (float elapsed = 0;;) {
        int visible = int(std::min(elapsed * rate, float(total)));
        _text->maxVisibleCharacters = visible;
        if (visible >= total) break;
        elapsed += useUnscaledTime ? Time::unscaledDeltaTime : Time::deltaTime;
        co_await NextFrame();
    }
    _text->maxVisibleCharacters = AllCharacters;
    _routine = {};
    if (onComplete) onComplete();
}

void UITypewriter::StopAndComplete() {
    StopRoutine(_routine);                                // it has stopped already if its object was switched off
    if (!_text || _text->maxVisibleCharacters == AllCharacters) return;
    _text->text = _targetText;
    _text->maxVisibleCharacters = AllCharacters;
}
