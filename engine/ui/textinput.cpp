/*
 * Edits one line of text at a caret and mirrors it into a Text component. In a frame the focused
 * field takes the keystrokes, changes its string or caret, raises onValueChanged at most once for
 * them, and lets Show bring text, caret and scrolling up to date. The shared `focus` gives the
 * keyboard to one field at a time, so Activate ends the editing of the previous one. Caret
 * positions count characters and become byte offsets only where the string is cut.
 */
#include "engine/ui/textinput.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/ui/text.h"

namespace {
constexpr float BlinkTime = 1;                            // seconds for on and off

int CountCharacters(std::string_view text) {
    int count = 0;
    for (; !text.empty(); count++) NextCharacter(text);
    return count;
}
// A character can take several bytes, so the offset is found by walking. In UTF-8, character 2 of
// "aéb" starts at byte 3. Zero or less gives 0, and a number past the end gives the size of the
// text.
size_t ByteOf(std::string_view text, int character) {
    std::string_view rest = text;
    for (; character > 0 && !rest.empty(); character--) NextCharacter(rest);
    return text.size() - rest.size();
}
}

COMPONENT(TextInput)
void TextInput::Describe(Fields& f) {
    Control::Describe(f);
    FIELDS(textComponent, placeholder, caret, characterLimit, text);
}

void TextInput::OnEnable() {
    Control::OnEnable();
    SetCaret(CountCharacters(text));
}
void TextInput::OnDisable() {
    Deactivate();
    Control::OnDisable();
}

// ---- the text ----

void TextInput::SetText(const std::string& t, bool notify) {
    // With the text emptied and the caret at 0, Write fills the field under the same filter and
    // limit as typing. The old text is kept to compare with, so that setting an equal text raises
    // no event.
    const std::string before = std::exchange(text, "");
    _caret = 0;
    Write(t);
    SetCaret(_caret);
    if (notify && text != before) onValueChanged(std::string(text));
}

bool TextInput::Write(std::string_view typed) {
    std::string added;
    int count = CountCharacters(text), before = count;
    // The limit is for the whole field, not for one call: with a limit of 5 and "abc" present,
    // typing "xyz" adds "xy". Control characters that are dropped below do not use it up.
    while (!typed.empty() && (characterLimit <= 0 || count < characterLimit)) {
        char32_t c = NextCharacter(typed);
        if (c == '\n' || c == '\t') c = ' ';              // what was pasted may have had several lines
        if (c < ' ' || c == 127) continue;
        AppendCharacter(added, c);
        count++;
    }
    text.insert(ByteOf(text, _caret), added);
    // Moves the caret behind what was inserted: "xy" written at caret 1 of "abc" gives "axybc"
    // with the caret at 3.
    _caret += count - before;
    return !added.empty();
}

bool TextInput::Erase(int character) {
    size_t from = ByteOf(text, character), to = ByteOf(text, character + 1);
    // Backspace at the start asks for character -1, and Delete at the end finds two equal offsets.
    // Both leave the text alone and report no change.
    if (character < 0 || from == to) return false;
    text.erase(from, to - from);
    _caret = character;
    return true;
}

// ---- the keyboard ----

void TextInput::Activate() {
    if (!IsInteractable()) return;
    auto* rect = RectTransform::Need(gameObject);
    App::ShowKeyboard(rect->ScreenArea(rect->LocalRect()));   // also when it has the focus: a phone's player may have closed the keyboard
    if (_focused) return;
    if (focus) focus->Deactivate();
    // Set only after the previous field's Deactivate, which clears `focus`.
    focus = this;
    _focused = true;
    SetCaret(CountCharacters(text));
}

void TextInput::Deactivate() {
    if (!_focused) return;
    // Cleared before Show and the event, so that Show draws the resting look and a handler that
    // calls Deactivate again returns at once.
    _focused = false;
    focus = nullptr;
    App::HideKeyboard();
    Show();
    onEndEdit(std::string(text));                         // a copy: a handler may write another text
}

void TextInput::OnPointerClick(const PointerEvent& e) {
    Vec2 at;                                              // before the text moves to show its end
    bool onText = textComponent && textComponent->Transform()->ScreenToLocal(e.position, at);
    Activate();
    if (!_focused || !onText) return;
    // Asked for after Activate, whose Show has switched from the ellipsis to the full line, so
    // that every character has its place.
    const TextLayout& line = textComponent->Layout();
    float x = at.x - textComponent->Transform()->LocalRect().x;
    int nearest = 0;
    // Picks the caret position closest to the touch. With positions at 0, 10 and 20, a touch at 14
    // gives 1; on a tie the earlier one stays.
    for (int i = 1; i <= line.Length(); i++) if (std::abs(line.CaretAt(i) - x) < std::abs(line.CaretAt(nearest) - x)) nearest = i;
    SetCaret(nearest);
}

// Returns whether the text changed. Moving the caret returns false, so it raises no
// onValueChanged.
bool TextInput::Take(const std::string& key) {
    if (key == "Backspace") return Erase(_caret - 1);
    if (key == "Delete") return Erase(_caret);
    if (key == "Left") SetCaret(_caret - 1);
    if (key == "Right") SetCaret(_caret + 1);
    if (key == "Home") SetCaret(0);
    if (key == "End") SetCaret(CountCharacters(text));
    return false;
}

void TextInput::Update() {
    Control::Update();
    if (!_focused) return;
    bool changed = false, done = false;
    for (const Keystroke& k : Input::Typing()) {
        // Keys typed before the ending one in the same frame still count, and those after it are
        // dropped.
        done = k.key == "Return" || k.key == "Keypad Enter" || k.key == "Escape";
        if (done) break;
        changed |= k.key.empty() ? Write(k.text) : Take(k.key);
    }
    if (changed) {
        // Restarts the blinking, so that the caret is visible right after typing.
        SetCaret(_caret);
        onValueChanged(std::string(text));
    }
    bool elsewhere = Input::PointerDown() && !RectTransform::Need(gameObject)->ContainsScreenPoint(Input::PointerPosition());
    if (done || elsewhere) Deactivate();
    Show();
}

// ---- looks ----

void TextInput::SetCaret(int character) {
    _caret = Clamp(character, 0, CountCharacters(text));
    _caretMoved = Time::unscaledTime;
    Show();
}

void TextInput::Show() {
    if (placeholder) placeholder->SetEnabled(text.empty() && !_focused);
    // With a BlinkTime of 1, the caret shows for half a second after it moved and hides for the
    // next half: 1.2 seconds after a move the remainder is 0.2, so it shows.
    if (caret) caret->SetEnabled(_focused && std::fmod(Time::unscaledTime - _caretMoved, BlinkTime) < BlinkTime / 2);
    if (!textComponent) return;
    textComponent->richText = false;                      // what somebody types is never a tag
    textComponent->wrap = false;
    textComponent->overflow = _focused ? TextOverflow::Overflow : TextOverflow::Ellipsis;
    textComponent->text = text;
    KeepCaretInSight();
}

void TextInput::KeepCaretInSight() {
    auto* rect = textComponent->Transform();
    const float before = _scrolled;
    _scrolled = 0;
    if (_focused) {
        const TextLayout& line = textComponent->Layout();
        float at = line.CaretAt(_caret), left = line.CaretAt(0), right = line.CaretAt(line.Length()), room = rect->Width();
        // The inner Clamp keeps the caret within the room, and the outer one leaves no gap at
        // either end of the line. For a line from 0 to 300 in a room of 200, with the caret at 250
        // and no scrolling before, the inner one gives -50. That lies between -100 and 0, so it
        // stays, and the caret stands at the right edge.
        if (right - left > room) _scrolled = Clamp(Clamp(before, -at, room - at), room - right, -left);   // no further than it must
        if (caret) caret->Transform()->SetAnchoredPosition({at, caret->Transform()->AnchoredPosition().y});
    }
    // Moves by the difference only, which keeps the authored position as the base. Without focus
    // `_scrolled` is 0, so the text returns there.
    rect->SetAnchoredPosition(rect->AnchoredPosition() + Vec2{_scrolled - before, 0});
}
