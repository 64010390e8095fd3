#include "engine/input/input.h"
#include "engine/base/text.h"
#include <algorithm>
#include <vector>

namespace {
constexpr int MouseTouch = -1;                            // id of the touch that a pressed mouse makes

struct Fed {
    enum Kind { Finger, LostFingers, Mouse, Button, Wheel, Key, Text } kind;
    int id = 0;
    Vec2 at;
    bool pressed = false;
    std::string text;
    bool moves = false;
};
struct Button { bool down = false, held = false, up = false; };
struct KeyState : Button { std::string name; };

std::vector<Fed> waiting, arriving;
std::vector<Touch> touches;
std::vector<KeyState> keys;                               // keys that are down, or were released in this frame
Button mouse[3], pointer;
Vec2 mouseAt, pointerAt, wheel;
int pointerId = 0;
std::vector<Keystroke> typing;
bool touchscreen = false;

void Press(Button& b, bool pressed) {
    if (pressed && !b.held) b.down = b.held = true;
    else if (!pressed && b.held) { b.held = false; b.up = true; }
}
void Age(Button& b) { b.down = b.up = false; }

void ApplyTouch(int id, Vec2 at, bool pressed, bool moves = false) {
    auto touch = std::find_if(touches.begin(), touches.end(), [&](auto& t) { return t.id == id && !t.up; });
    if (touch == touches.end()) {
        bool another = std::any_of(touches.begin(), touches.end(), [](auto& t) { return !t.up; });
        if (!pressed || (another && !Input::multiTouch)) return;
        touches.push_back({id, at, at, !moves});
        if (!pointer.held) { pointerId = id; Press(pointer, true); }
    } else {
        touch->position = at;
        touch->up = !pressed;
        if (!pressed && id == pointerId) Press(pointer, false);
    }
    if (id == pointerId) pointerAt = at;
}

void Apply(const Fed& e) {
    switch (e.kind) {
    case Fed::Finger: ApplyTouch(e.id, e.at, e.pressed, e.moves); break;
    case Fed::LostFingers:
        for (Touch& t : touches) {
            if (t.up) continue;
            t.lost = true;
            ApplyTouch(t.id, t.position, false);
        }
        break;
    case Fed::Mouse:
        mouseAt = e.at;
        if (touchscreen) break;
        if (mouse[0].held) ApplyTouch(MouseTouch, mouseAt, true);
        else if (!pointer.held) pointerAt = mouseAt;
        break;
    case Fed::Button:
        Press(mouse[e.id], e.pressed);
        // A release always counts: the press may have come before the touchscreen was noticed.
        if (e.id == int(MouseButton::Left) && (!touchscreen || !e.pressed)) ApplyTouch(MouseTouch, mouseAt, e.pressed);
        break;
    case Fed::Wheel: wheel += e.at; break;
    case Fed::Text: typing.push_back({e.text, {}}); break;
    case Fed::Key: {
        auto key = std::find_if(keys.begin(), keys.end(), [&](auto& k) { return EqualsIgnoreCase(k.name, e.text); });
        if (key == keys.end()) {
            if (!e.pressed) return;
            keys.push_back({{}, e.text});
            key = keys.end() - 1;
        }
        Press(*key, e.pressed);
        if (e.pressed) typing.push_back({{}, e.text});
    }
    }
}

const KeyState* FindKey(std::string_view name) {
    for (auto& k : keys) if (EqualsIgnoreCase(k.name, name)) return &k;
    return nullptr;
}
}

void Input::NextFrame() {
    Age(pointer);
    for (auto& b : mouse) Age(b);
    std::erase_if(touches, [](auto& t) { return t.up; });
    for (auto& t : touches) t.down = false;
    std::erase_if(keys, [](auto& k) { return !k.held; });
    for (auto& k : keys) Age(k);
    wheel = {};
    typing.clear();
    std::swap(waiting, arriving);
    for (auto& e : arriving) Apply(e);
    arriving.clear();
}

void Input::Release() {
    waiting.push_back({Fed::LostFingers, 0, {}, false, {}});   // also those that came down since the last frame
    for (auto button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) FeedMouse(button, false);
    for (auto& k : keys) if (k.held) FeedKey(k.name, false);
}

bool Input::PointerDown() { return pointer.down; }
bool Input::PointerHeld() { return pointer.held; }
bool Input::PointerUp() { return pointer.up; }
Vec2 Input::PointerPosition() { return pointerAt; }
std::span<const Touch> Input::Touches() { return touches; }
bool Input::TouchDown() { return std::any_of(touches.begin(), touches.end(), [](auto& t) { return t.down; }); }
bool Input::HasTouchscreen() { return touchscreen; }
bool Input::MouseHeld(MouseButton b) { return mouse[int(b)].held; }
bool Input::MouseUp(MouseButton b) { return mouse[int(b)].up; }
Vec2 Input::MousePosition() { return mouseAt; }
Vec2 Input::Wheel() { return wheel; }
bool Input::KeyDown(std::string_view name) { auto* k = FindKey(name); return k && k->down; }
bool Input::KeyHeld(std::string_view name) { auto* k = FindKey(name); return k && k->held; }
bool Input::KeyUp(std::string_view name) { auto* k = FindKey(name); return k && k->up; }
std::span<const Keystroke> Input::Typing() { return typing; }

void Input::FeedTouch(int id, Vec2 at, bool pressed, bool moves) { waiting.push_back({Fed::Finger, id, at, pressed, {}, moves}); }
void Input::FeedMouse(Vec2 at) { waiting.push_back({Fed::Mouse, 0, at, false, {}}); }
void Input::FeedMouse(MouseButton button, bool pressed) { waiting.push_back({Fed::Button, int(button), {}, pressed, {}}); }
void Input::FeedWheel(Vec2 turn) { waiting.push_back({Fed::Wheel, 0, turn, false, {}}); }
void Input::FeedKey(std::string_view name, bool pressed) { waiting.push_back({Fed::Key, 0, {}, pressed, std::string(name)}); }
void Input::FeedText(std::string_view text) { waiting.push_back({Fed::Text, 0, {}, false, std::string(text)}); }
void Input::SetTouchscreen(bool present) { touchscreen = present; }
